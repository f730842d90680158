import { create, path, readList, write } from '@/core/api/request'
import type { ElderRecord } from '@/domain/elders/elder-record'
import type { ElderSaveBody } from './elder-form'

const ELDERS = '/api/v1/family/elders'

export const familyElders = {
  queryKey: ['family-elders'],
  queryFn: () => readList<ElderRecord>(ELDERS),
}

export const saveElder = (id: number | undefined, body: ElderSaveBody, version?: string) =>
  id === undefined
    ? create(ELDERS, { body })
    : write(path`${ELDERS}/${id}`, { method: 'PUT', body, version })
