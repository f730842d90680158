export { AdminCatalogScreen } from './catalog-screen'
export { AdminPackagesScreen } from './packages/packages-screen'
export { AdminTravelFeesScreen } from './travel-fees/travel-fees-screen'
