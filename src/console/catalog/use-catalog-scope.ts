import { useCan, useDelegate, useInspect } from '@/console/shell'
import { useAuth } from '@/session/auth-context'

const HQ_EDITORS = ['hq_admin', 'hq_finance', 'hq_ops', 'hq_qc']

/** In whose name the account works on the catalogue and the packages. */
export function useCatalogScope() {
  const role = useAuth().profile?.adminRole ?? ''
  const isHqEditor = !useDelegate().isDelegate && HQ_EDITORS.includes(role)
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
