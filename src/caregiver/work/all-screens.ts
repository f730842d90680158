// One script for the caregiver's work: `work-screens` loads it.
export { CgFaceVerifyScreen } from '../verify/face-verify-screen'
export { NewOrderVoiceListener } from './announcer/new-order-voice-listener'
