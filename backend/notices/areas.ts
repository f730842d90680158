export { noticesArea } from './notices'
