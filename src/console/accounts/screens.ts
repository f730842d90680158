export { AdminAccountsScreen } from './accounts-screen'
export { BranchAccountsScreen } from './branch/branch-accounts-screen'
