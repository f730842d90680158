export { AdminReviewScreen } from './workbench/workbench-screen'
