export { CgSecurityScreen } from './security/caregiver-security-screen'
export { FamilySecurityScreen } from './security/family-security-screen'
export { CgSettingsScreen } from './settings/caregiver-settings-screen'
export { FamilySettingsScreen } from './settings/family-settings-screen'
