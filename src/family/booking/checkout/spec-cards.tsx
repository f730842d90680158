import { View } from 'react-native'
import { fmtMoney } from '@/core/format/format'
import { Button } from '@/core/ui/button'
import { Card } from '@/core/ui/card'
import { Text } from '@/core/ui/text'
import { chosenLabels, missingSpecs, specSummary, specsOf } from './spec-rules'
import type { Booking } from './use-booking'

type Props = { booking: Booking; onOpen: (itemId: number) => void }

/** Shows what is still to be settled for single services. */
export function SpecCards({ booking: { picker, form, quote }, onOpen }: Props) {
  return picker.selected
    .filter((item) => specsOf(item).length > 0)
    .map((item) => {
      const chosen = form.specSelections[item.id]
      const isMissing = missingSpecs(item, chosen).length > 0
      const isBegun = specsOf(item).some((spec) => chosenLabels(spec, chosen).length > 0)
      const delta = quote?.items?.find(({ id }) => id === item.id)?.specDelta ?? 0
      const surcharge = delta > 0 ? `+¥${fmtMoney(delta)} ` : ''
      return (
        <Card key={item.id}>
          <View className="flex-row items-center gap-3">
            <View className="min-w-0 flex-1 gap-0.5">
              <Text className="font-semibold">{item.name} · 服务规格</Text>
              <Text className={`text-caption ${isMissing ? 'text-danger' : 'text-muted'}`}>
                {specSummary(item, chosen)}
              </Text>
            </View>
            <Button
              small
              kind={isMissing ? 'danger' : 'soft'}
              label={`${surcharge}${isBegun ? '修改' : '选择'}`}
              onPress={() => onOpen(item.id)}
            />
          </View>
        </Card>
      )
    })
}
