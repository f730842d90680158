import { queryOptions } from '@tanstack/react-query'
import { create, path, readList } from '@/core/api/request'
import { ASSESS_ITEMS, type AssessKey, type ElderAssessment } from '@/domain/assessments/disability'
import { familyElders } from '../elders/elder-requests'

export type SelfAssessment = {
  scores: Partial<Record<AssessKey, number>>
  notes: Partial<Record<AssessKey, string>>
  remark: string
}

const addressOf = (elderId: number) => path`/api/v1/family/elders/${elderId}/assessments`

/** An elder's assessments, the newest first, and her record, which tells her level. */
export const elderAssessments = (elderId: number) =>
  queryOptions({
    queryKey: ['elder-assessments', elderId],
    async queryFn() {
      const [records, elders] = await Promise.all([
        readList<ElderAssessment>(addressOf(elderId), { at: 'list' }),
        familyElders.queryFn(),
      ])
      return { records, elder: elders.find(({ id }) => id === elderId) }
    },
  })

export const fileAssessment = (elderId: number, { scores, notes, remark }: SelfAssessment) =>
  create(addressOf(elderId), {
    body: {
      items: ASSESS_ITEMS.map(({ key }) => ({ key, score: scores[key], note: notes[key] || null })),
      remark: remark || null,
    },
  })
