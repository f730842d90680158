// What the other consoles take from the families' accounts.
export { UserDetailDrawer } from './detail/user-detail-drawer'
