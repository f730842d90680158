// Every console screen, loaded as one script by `consoleScreen`: one line for each area.

export * from '@/content/console/screens'
export * from '@/housekeeping/console/screens'
export * from '../mall/console/screens'
export * from './accounts/screens'
export * from './caregivers/screens'
export * from './catalog/screens'
export * from './elders/screens'
export * from './marketing/screens'
export * from './orders/screens'
export * from './quality/screens'
export * from './regions/screens'
export * from './shell/screens'
