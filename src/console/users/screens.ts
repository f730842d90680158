export { AdminUserDetailScreen } from './detail/user-detail-screen'
export { AdminUsersScreen } from './list/users-screen'
