export { Index as default } from '@/family/home/home-screen'
