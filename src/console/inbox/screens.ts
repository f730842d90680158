export { AdminMessageCenter } from './message-center-screen'
