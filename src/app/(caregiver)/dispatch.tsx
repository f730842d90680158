export { CgDispatchScreen as default } from '@/caregiver/work/work-screens'
