export { CgFaceVerifyScreen } from './face-verify-screen'
