export { AdminAgreementsScreen } from './agreements/agreements-screen'
export { AdminAnnouncements } from './announcements/announcements-screen'
export { AdminPaidContent } from './courses/paid-content-screen'
