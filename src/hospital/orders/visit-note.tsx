import { useState } from 'react'
import { Button, type Fact, Facts, Inline, Line } from '@/console/kit'
import { disabilityText } from '@/domain/assessments/disability'
import { type HealthRow, healthRows, type ServedElder } from '@/domain/elders/served-elder'
import type { MedicalOrder } from './work-order-types'

/** What can harm her when it is not known: it stands there at once, in red. */
const isGrave = ({ label, value }: HealthRow) =>
  ['过敏史', '照护禁忌', '用药情况'].includes(label) && value !== '无'

/** Under a work order: why it cannot go on, and what whoever treats the elders has to know of them. */
export const visitNote = ({ hold, visit }: MedicalOrder) =>
  hold || visit?.elders?.length ? (
    <>
      {hold ? <Line quiet>{hold}</Line> : null}
      {visit?.elders?.map((elder, at) => (
        <Elder key={at} elder={elder} />
      ))}
    </>
  ) : null

function Elder({ elder }: { elder: ServedElder }) {
  const [isOpen, setIsOpen] = useState(false)
  const { name, age, disability_level: level, id_card_no } = elder
  const who = [
    name,
    age && `${age}岁`,
    level != null && `${level}级 ${disabilityText(level)}`,
    id_card_no && `身份证 ${id_card_no}`,
  ]
  const rows = healthRows(elder)
  return (
    <>
      <Inline>
        <Line>{who.filter(Boolean).join(' ｜ ')}</Line>
        {rows.filter(isGrave).map(({ label, value }) => (
          <Line key={label} tone="danger">
            {label}：{value}
          </Line>
        ))}
        <Button
          kind="text"
          label={isOpen ? '收起档案' : '健康档案'}
          onPress={() => setIsOpen(!isOpen)}
        />
      </Inline>
      {isOpen ? (
        <Facts
          facts={rows
            .filter((row) => !isGrave(row))
            .map(({ label, value, isExpired }): Fact => {
              return { label, value, tone: isExpired ? 'danger' : undefined }
            })}
        />
      ) : null}
    </>
  )
}
