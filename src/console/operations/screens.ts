export { AdminDashboardScreen } from './cockpit/cockpit-screen'
export { AdminDataHubScreen } from './data-hub/data-hub-screen'
export { AdminStatisticsScreen } from './statistics/statistics-screen'
