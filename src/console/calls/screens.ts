export { AdminCallRecordings } from './recordings/recordings-screen'
export { AdminCallSettings } from './settings/call-settings-screen'
