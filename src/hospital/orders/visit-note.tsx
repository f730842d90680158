import { type Fact, Facts, Line } from '@/console/kit'
import { disabilityText } from '@/domain/assessments/disability'
import { healthRows, type ServedElder } from '@/domain/elders/served-elder'
import type { MedicalOrder } from './work-order-types'

/** What can harm her when it is not known. */
const GRAVE = ['过敏史', '照护禁忌', '用药情况']

/** Under a work order: why it cannot go on, and what whoever treats the elders has to know of them. */
export const visitNote = ({ hold, visit }: MedicalOrder) =>
  hold || visit?.elders?.length ? (
    <>
      {hold ? <Line quiet>{hold}</Line> : null}
      {visit?.elders?.map((elder, at) => (
        <Facts key={at} facts={elderFacts(elder)} />
      ))}
    </>
  ) : null

function elderFacts(elder: ServedElder): Fact[] {
  const { name, age, disability_level: level, id_card_no } = elder
  const who = [
    name,
    age && `${age}岁`,
    level != null && `${level}级 ${disabilityText(level)}`,
    id_card_no && `身份证 ${id_card_no}`,
  ]
  return [
    { label: '老人', value: who.filter(Boolean).join(' ｜ '), wide: true },
    ...healthRows(elder).map(({ label, value, isExpired }): Fact => {
      const isGrave = GRAVE.includes(label) && value !== '无'
      return { label, value, tone: isGrave || isExpired ? 'danger' : undefined }
    }),
  ]
}
