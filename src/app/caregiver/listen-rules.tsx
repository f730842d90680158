export { CgListenRulesScreen as default } from '@/caregiver/work/work-screens'
