import { Pressable } from 'react-native'
import { useMeantPress } from './meant-press'

type Props = { onPress: () => void; className: string; testID?: string }

/** The room beside what an overlay shows. Keyboards and screen readers have its buttons instead. */
export function Backdrop({ onPress, ...view }: Props) {
  const press = useMeantPress(onPress)
  return <Pressable accessible={false} tabIndex={-1} onPress={press} {...view} />
}
