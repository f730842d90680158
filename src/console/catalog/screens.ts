export { AdminCatalogScreen } from './catalog-screen'
