export { AdminAgreementsScreen } from './agreements/agreements-screen'
export { AdminAnnouncements } from './announcements/announcements-screen'
export { AdminArticlesScreen } from './articles/articles-screen'
export { AdminPaidContent } from './courses/paid-content-screen'
