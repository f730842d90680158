export { accountKeeping } from './account-keeping'
export { branchStaff } from './branch-staff'
export { familyRight, olderRights } from './older-rights'
export { wechatBinding } from './wechat-binding'
