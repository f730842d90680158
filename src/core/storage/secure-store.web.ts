// A browser has no store that is safer than its local one.
export { localStore as secureStore } from './local-store'
