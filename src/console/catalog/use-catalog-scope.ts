import { useInspect, useMay } from '@/console/shell'
import {
  CATALOG_EDITORS,
  CATALOG_OVERSEERS,
  CATALOG_READERS,
  MALL_EDITORS,
  RULE_KEEPERS,
} from '@/console/shell/rights'

/** The scope in whose name the account works on the catalogue and the packages. */
export function useCatalogScope() {
  const may = useMay()
  const { isReadonly } = useInspect()
  const isHqEditor = may(CATALOG_EDITORS)
  const isNational = may(CATALOG_OVERSEERS)
  return {
    /** Whether it sees the national catalogue, and not one city's rows. */
    isNational,
    /**
     * Whether the account keeps the national catalogue. Everybody else, super admins too, works on
     * one city's rows.
     */
    isHqEditor,
    /** Whether it keeps the combination rules as well. */
    isHq: may(RULE_KEEPERS),
    isReadonly: isReadonly || (isNational && !isHqEditor),
    hasHousekeeping: may(CATALOG_READERS),
    canEditCity: may(MALL_EDITORS),
  }
}
