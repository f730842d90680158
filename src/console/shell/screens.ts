export { AdminLayout, BranchLayout } from './frame/console-layout'
export { ConsoleIndex, ToBranchFinance } from './frame/redirects'
export { BranchRegisterScreen } from './register/branch-register-screen'
export { AdminAppearanceScreen } from './theme/appearance'
