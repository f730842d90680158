export { accountKeeping } from './account-keeping'
export { branchStaff } from './branch-staff'
export { olderRights } from './older-rights'
export { wechatBinding } from './wechat-binding'
