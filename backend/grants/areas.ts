export { directGrant } from './direct-grant'
export { headquarters } from './headquarters'
export { registrationReview } from './registration-review'
