export { AdminMallScreen } from './mall-screen'
