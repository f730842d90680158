import { path, readList, write } from '@/core/api/request'
import type { ElderRecord } from '@/domain/elders/elder-record'
import type { ElderSaveBody } from './elder-form'

export const familyElders = {
  queryKey: ['family-elders'],
  queryFn: () => readList<ElderRecord>('/api/v1/family/elders'),
}

export const saveElder = (id: number | undefined, body: ElderSaveBody) =>
  id === undefined
    ? write('/api/v1/family/elders', { body })
    : write(path`/api/v1/family/elders/${id}`, { method: 'PUT', body })
