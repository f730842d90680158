import { View } from 'react-native'
import { lazyPart } from '@/core/ui/lazy-part'
import { Sheet } from '@/core/ui/sheet'
import type { RegionChoiceProps } from './region-choice'

const RegionChoice = Object.assign(
  lazyPart(async () => (await import('./region-choice')).RegionChoice, <View className="h-109" />),
  // Its columns scroll, not the sheet.
  { screenRole: 'list' as const },
)

export function RegionPicker({ visible, ...props }: RegionChoiceProps & { visible: boolean }) {
  return (
    <Sheet visible={visible} label="选择地区" onClose={props.onClose}>
      <RegionChoice key={props.value} {...props} />
    </Sheet>
  )
}
