export { addSearches, search } from './search'
