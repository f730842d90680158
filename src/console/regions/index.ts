// What the other consoles take from the regions.
export { RegionCascader } from './cascader/region-cascader'
export type { RegionCascaderValue } from './cascader/region-value'
export { AuthorizeLink } from './city-status/authorize-link'
export type { Overview } from './overview/overview-requests'
