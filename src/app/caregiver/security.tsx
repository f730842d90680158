import { settingsScreen } from '@/account/lazy-screens'

export default settingsScreen('CgSecurityScreen')
