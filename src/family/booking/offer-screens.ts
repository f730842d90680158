// One script for packages and activities, which are booked without the checkout.
export { FamilyActivityScreen } from './activities/activity-screen'
export { FamilyPackageScreen } from './packages/package-screen'
export { FamilyPackagesScreen } from './packages/packages-screen'
