import { api } from '@/core/api/api'
import { CONSULT_BIZ } from '@/domain/catalog/taxonomy'

const FALLBACK = 'consult-legal'

/** The business of a link; any other key stands for legal advice. */
export const consultBusinessOf = (key: unknown) =>
  CONSULT_BIZ[typeof key === 'string' && Object.hasOwn(CONSULT_BIZ, key) ? key : FALLBACK]!

export interface ConsultForm {
  name: string
  phone: string
  remark: string
}

type Business = ReturnType<typeof consultBusinessOf>

export function consultTicket({ title, subItems }: Business, { name, phone, remark }: ConsultForm) {
  const lines = [
    `意向业务：${title}`,
    `关注事项：${subItems.join('、')}`,
    `联系人：${name.trim()}`,
    `联系电话：${phone.trim()}`,
  ]
  if (remark.trim()) lines.push(`补充说明：${remark.trim()}`)
  return { category: 'consult', subject: `【咨询预约】${title}`, content: lines.join('\n') }
}

type Filed = { id?: unknown; ticket?: { id?: unknown } }

/** Answers the number of the ticket. Sent once: the family decides whether to try again. */
export async function fileTicket(body: ReturnType<typeof consultTicket>): Promise<number> {
  const path = '/api/v1/support/tickets'
  const answer = await api<Filed | null>(path, { method: 'POST', body, noRetry: true })
  const id = Number(answer?.ticket?.id ?? answer?.id)
  if (!(id > 0)) throw new Error('The answer is no ticket')
  return id
}
