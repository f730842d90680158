import { Chips } from '@/core/ui/chips'
import type { ElderRecord } from '@/domain/elders/elder-record'

type Props = {
  /** What the elder is chosen for. */
  label: string
  elders: readonly ElderRecord[]
  value?: number
  onChange: (elderId: number) => void
}

/** Lets one of the family's elders be chosen. */
export const ElderChips = ({ label, elders, value, onChange }: Props) => (
  <Chips
    label={label}
    choices={elders.map(({ id, name, age }) => ({
      key: id,
      label: age ? `${name} · ${age}岁` : name,
    }))}
    value={value ?? null}
    onChange={onChange}
  />
)
