export { CgFaceVerifyScreen as default } from '@/caregiver/work/work-screens'
