export { CgMapScreen as default } from '@/caregiver/work/work-screens'
