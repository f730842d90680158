// What the other consoles take from the regions.
export { RegionCascader } from './cascader/region-cascader'
export { type RegionCascaderValue, regionPathLabel } from './cascader/region-value'
