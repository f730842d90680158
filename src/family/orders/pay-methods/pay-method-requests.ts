import { create, path, readList, write } from '@/core/api/request'
import type { FamilyPayMethod, PayMethodBody } from '../pay-method'

const PAY_METHODS = '/api/v1/family/pay-methods'

export const familyPayMethods = {
  queryKey: ['family-pay-methods'],
  queryFn: () => readList<FamilyPayMethod>(PAY_METHODS),
}

export const addPayMethod = (body: PayMethodBody) => create(PAY_METHODS, { body })

export const deletePayMethod = (id: number) =>
  write(path`${PAY_METHODS}/${id}`, { method: 'DELETE' })

export const makeDefaultPayMethod = (id: number) => write(path`${PAY_METHODS}/${id}/default`)
