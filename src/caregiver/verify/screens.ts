// The family's check is hardly ever opened. In a script of its own, all that it shares with the
// caregiver's would be loaded by every visitor.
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
