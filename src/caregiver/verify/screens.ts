export { LivenessRoute } from '@/identity/liveness/liveness-route'
export { CgFaceVerifyScreen } from './face-check/face-verify-screen'
export { FaceFailScreen } from './face-fail-screen'
export {
  CaregiverCertsRedirect,
  CaregiverOnboardingRedirect,
  CaregiverVerifyRedirect,
  CgQualificationsScreen,
} from './qualifications/qualifications-screen'
export { CgLivenessRecheckScreen } from './recheck/recheck-screen'
export { CgVerifyWizardScreen } from './wizard/verify-wizard-screen'
