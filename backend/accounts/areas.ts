export { accountKeeping } from './account-keeping'
export { branchStaff } from './branch-staff'
export { wechatBinding } from './wechat-binding'
