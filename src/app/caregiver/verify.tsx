import { caregiverScreen } from '@/caregiver/lazy-screens'

export default caregiverScreen('CaregiverVerifyRedirect')
