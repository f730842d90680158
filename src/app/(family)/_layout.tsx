export { TabLayout as default } from '@/family/home/tabs/tab-layout'
