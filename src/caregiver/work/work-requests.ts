import { queryOptions } from '@tanstack/react-query'
import { ApiError, answered, api } from '@/core/api/api'
import type { CaregiverHall, CaregiverOrder } from './caregiver-order'
import { isInTrip } from './order-facts'

export const readHall = async (): Promise<CaregiverHall> =>
  answered(await api<CaregiverHall>('/api/v1/caregiver/hall'))

export const caregiverHall = () => queryOptions({ queryKey: ['caregiver-hall'], queryFn: readHall })

export const orderPath = (id: number) => `/api/v1/caregiver/orders/${encodeURIComponent(id)}`

/** The backend has answered, and would answer the same again. */
export const isRefusal = (error: unknown): error is ApiError =>
  error instanceof ApiError &&
  error.status >= 400 &&
  error.status < 500 &&
  ![401, 408, 429].includes(error.status)

export const postStep = async <Answer extends object>(id: number, step: string, body?: object) =>
  answered(await api<Answer | null>(`${orderPath(id)}/${step}`, { method: 'POST', body }))

export async function acceptOrder(id: number) {
  try {
    await postStep(id, 'accept')
  } catch (error) {
    if (isRefusal(error)) throw error
    // Perhaps only the answer was lost: told of a failure, nobody would go to the elder.
    // An order in trip is shown to its own caregiver alone.
    const order = await api<CaregiverOrder | null>(orderPath(id)).catch(() => null)
    if (!order || !isInTrip(order)) throw error
  }
}

/** The address of a text, or of what is to be said about an order, read aloud. */
export async function synthesizeSpeech(
  body: { text: string } | { scene: string; orderId: number },
) {
  const answer = await api<{ audioUri?: string } | null>('/api/v1/caregiver/tts', {
    method: 'POST',
    body,
  })
  return answer?.audioUri
}
