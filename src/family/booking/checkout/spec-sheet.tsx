import { View } from 'react-native'
import { fmtMoney } from '@/core/format/format'
import { Button } from '@/core/ui/button'
import { Chips, MultiChips } from '@/core/ui/chips'
import { Text } from '@/core/ui/text'
import type { ItemSpec } from '@/domain/catalog/catalog-item'
import { TallSheet } from '../tall-sheet'
import { Hint } from './booking-section'
import { chosenLabels, inOrderOfChoice, specsOf } from './spec-rules'
import type { Booking } from './use-booking'

type Props = { booking: Booking; itemId: number; onClose: () => void }

/** Asks how a service is wanted; what costs extra says so. */
export function SpecSheet({ booking, itemId, onClose }: Props) {
  const { picker, form, setForm } = booking
  const item = picker.selected.find(({ id }) => id === itemId)
  const chosen = form.specSelections[itemId]

  const choose = ({ key }: ItemSpec, value: string | string[]) =>
    setForm((last) => ({
      ...last,
      specSelections: {
        ...last.specSelections,
        [itemId]: { ...last.specSelections[itemId], [key]: value },
      },
    }))

  if (!item) {
    return (
      <TallSheet
        title="服务规格"
        onClose={onClose}
        footer={<Button label="关闭" onPress={onClose} />}
      >
        {null}
      </TallSheet>
    )
  }
  return (
    <TallSheet
      title={item.name}
      onClose={onClose}
      footer={<Button label="确认规格" onPress={onClose} />}
    >
      <Hint>请选择规格以计算最终价格</Hint>
      {specsOf(item).map((spec) => (
        <View key={spec.key} className="gap-1">
          <Text className="font-semibold">
            {spec.label}
            {spec.required ? <Text className="font-semibold text-danger"> *</Text> : null}
            {spec.type === 'multi' ? <Text className="text-muted">（可多选）</Text> : null}
          </Text>
          <Options
            spec={spec}
            labels={chosenLabels(spec, chosen)}
            onChoose={(value) => choose(spec, value)}
          />
        </View>
      ))}
    </TallSheet>
  )
}

type OptionsProps = {
  spec: ItemSpec
  labels: string[]
  onChoose: (value: string | string[]) => void
}

function Options({ spec, labels, onChoose }: OptionsProps) {
  const choices = spec.options.map(({ label, priceDelta }) => ({
    key: label,
    label: priceDelta > 0 ? `${label} +¥${fmtMoney(priceDelta)}` : label,
  }))
  return spec.type === 'multi' ? (
    <MultiChips
      label={spec.label}
      choices={choices}
      values={labels}
      onChange={(now) => onChoose(inOrderOfChoice(labels, now))}
    />
  ) : (
    <Chips label={spec.label} choices={choices} value={labels[0] ?? null} onChange={onChoose} />
  )
}
