import { useCatalogScope } from '../use-catalog-scope'
import { CityPackages } from './city-packages'
import { HqPackages } from './hq-packages'

/** Headquarters defines the packages; everybody else sees how they stand in one city. */
export function AdminPackagesScreen() {
  const { isNational, isReadonly } = useCatalogScope()
  const Packages = isNational ? HqPackages : CityPackages
  return <Packages isReadonly={isReadonly} />
}
