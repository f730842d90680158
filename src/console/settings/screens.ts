export { AdminLocationSettings } from './providers/location-screen'
export { AdminOcrSettings } from './providers/ocr-screen'
