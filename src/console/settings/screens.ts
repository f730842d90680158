export { AdminLocationSettings } from './providers/location-screen'
export { AdminOcrSettings } from './providers/ocr-screen'
export { AdminSearchScreen } from './search/search-screen'
export { AdminConfigScreen } from './system/config-screen'
