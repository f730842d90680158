import { useCan, useInspect, useMay } from '@/console/shell'
import { CATALOG_EDITORS, CATALOG_OVERSEERS } from '@/console/shell/rights'
import { useAuth } from '@/session/auth-context'

/** The scope in whose name the account works on the catalogue and the packages. */
export function useCatalogScope() {
  const role = useAuth().profile?.adminRole ?? ''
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
    isHq: isHqEditor && role === 'hq_admin',
    isReadonly: isReadonly || (isNational && !isHqEditor),
    hasHousekeeping: useCan('mall.view', 'mall.edit'),
    canEditCity: useCan('mall.edit'),
  }
}
