import { api } from '@/core/api/api'
import { safeArray } from '@/core/format/safe'
import type { ElderRecord } from '@/domain/elders/elder-record'
import type { ElderSaveBody } from './elder-form'

const ELDERS = '/api/v1/family/elders'

export const familyElders = {
  queryKey: ['family-elders'],
  queryFn: async () => safeArray<ElderRecord>(await api(ELDERS)),
}

export const saveElder = ({ id, body }: { id?: number; body: ElderSaveBody }) =>
  id === undefined
    ? api(ELDERS, { method: 'POST', body })
    : api(`${ELDERS}/${encodeURIComponent(id)}`, { method: 'PUT', body })
