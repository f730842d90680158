export { familyAccountActions } from './account-actions'
export { addFamilies } from './sample-families'
export { familyUsers } from './user-desk'
