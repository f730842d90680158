import { accountScreen } from '@/family/account/lazy-screens'

export default accountScreen('FamilyVerifyScreen')
