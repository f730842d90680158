export { CgOrderExecuteScreen as default } from '@/caregiver/work/work-screens'
