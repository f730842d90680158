// One script for the caregiver's work: `work-screens` loads it.
export { CgFaceVerifyScreen } from '../verify/face-verify-screen'
