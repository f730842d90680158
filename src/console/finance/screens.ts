export { AdminFinanceScreen } from './frame/finance-screen'
