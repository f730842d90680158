export { branchRegister } from './branch-register'
export { configs } from './configs'
export { inbox, leaveInInbox } from './inbox'
export { consoleRegions } from './regions'
