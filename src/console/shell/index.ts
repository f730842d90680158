// What a console screen asks of the frame around it.
export { /** @public */ isMobileBrowser, useIsMobile } from './browser'
export { consolePath } from './console-path'
/** @public */
export {
  type AdminProfile,
  canAny,
  isAdministrator,
  isCityAccount,
  isHospitalRole,
  isHqAccount,
  isSuperAdmin,
  type PermissionCode,
  ROLE_META,
  roleLabel,
} from './roles'
/** @public */
export { canAccessAdminRoute, canAccessBranchRoute } from './route-access'
export { catalogCities } from './scope/catalog-cities'
export { useDelegate } from './scope/delegate'
export { useFinanceCity } from './scope/finance-city'
export { useInspect } from './scope/inspect'
/** @public */
export { useRegionScope } from './scope/region-scope'
export { useCan } from './use-can'
/** @public */
export { getIpCity, useIpCity } from './widgets/ip-city'
