import { useCan, useInspect, useMay } from '@/console/shell'
import { CATALOG_EDITORS } from '@/console/shell/rights'
import { useAuth } from '@/session/auth-context'

/** The scope in whose name the account works on the catalogue and the packages. */
export function useCatalogScope() {
  const role = useAuth().profile?.adminRole ?? ''
  const isHqEditor = useMay()(CATALOG_EDITORS)
  return {
    /**
     * Whether the account keeps the national catalogue. Everybody else, super admins too, works on
     * one city's rows.
     */
    isHqEditor,
    /** Whether it keeps the combination rules as well. */
    isHq: isHqEditor && role === 'hq_admin',
    isReadonly: useInspect().isReadonly,
    hasHousekeeping: useCan('mall.view', 'mall.edit'),
    canEditCity: useCan('mall.edit'),
  }
}
