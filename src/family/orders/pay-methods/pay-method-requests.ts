import { api } from '@/core/api/api'
import { safeArray } from '@/core/format/safe'
import type { FamilyPayMethod, PayMethodBody } from '../pay-method'

const PAY_METHODS = '/api/v1/family/pay-methods'
const pathOf = (id: number) => `${PAY_METHODS}/${encodeURIComponent(id)}`

export const familyPayMethods = {
  queryKey: ['family-pay-methods'],
  queryFn: async () => safeArray<FamilyPayMethod>(await api(PAY_METHODS)),
}

export const addPayMethod = (body: PayMethodBody) => api(PAY_METHODS, { method: 'POST', body })

export const deletePayMethod = (id: number) => api(pathOf(id), { method: 'DELETE' })

export const makeDefaultPayMethod = (id: number) => api(`${pathOf(id)}/default`, { method: 'POST' })
