export { announcements } from './announcements'
export { videos } from './videos'
