export { AdminLayout, BranchLayout } from './frame/console-layout'
