import { View } from 'react-native'
import { IconButton } from './button'

type Props = {
  /** What the buttons move, for screen readers. */
  name: string
  /** The place of the entry among `total`, from 0. */
  at: number
  total: number
  onMove: (step: -1 | 1) => void
  onRemove: () => void
}

/** The buttons up, down and delete of one entry of a list that is ordered by hand. */
export function OrderButtons({ name, at, total, onMove, onRemove }: Props) {
  return (
    <View className="flex-row">
      <IconButton
        icon="arrow-up"
        label={`上移${name}`}
        disabled={at === 0}
        onPress={() => onMove(-1)}
      />
      <IconButton
        icon="arrow-down"
        label={`下移${name}`}
        disabled={at === total - 1}
        onPress={() => onMove(1)}
      />
      <IconButton icon="trash-can" tone="danger" label={`删除${name}`} onPress={onRemove} />
    </View>
  )
}
