export { CgBehaviorScoreScreen as default } from '@/caregiver/work/work-screens'
