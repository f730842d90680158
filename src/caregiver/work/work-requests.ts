import { queryOptions } from '@tanstack/react-query'
import { api } from '@/core/api/api'
import type { CaregiverHall } from './caregiver-order'

export const readHall = () => api<CaregiverHall>('/api/v1/caregiver/hall')

export const caregiverHall = () => queryOptions({ queryKey: ['caregiver-hall'], queryFn: readHall })

export const orderPath = (id: number) => `/api/v1/caregiver/orders/${encodeURIComponent(id)}`

export const acceptOrder = (id: number) => api(`${orderPath(id)}/accept`, { method: 'POST' })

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
