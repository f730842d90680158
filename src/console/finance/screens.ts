export { AdminFinanceClearingsScreen } from './clearings/clearings-screen'
export { AdminFinanceScreen } from './frame/finance-screen'
export { AdminCityPlatformRatesScreen } from './pricing/city-platform-rates-screen'
export { AdminPricingScreen } from './pricing/pricing-screen'
