import { useRef } from 'react'
import { type GestureResponderEvent, View } from 'react-native'
import { Text } from '@/core/ui/text'
import { type Action, IconButton, type Maybe } from './button'
import { type Point, Popover, PopoverEntry } from './popover'

const WIDTH = 220

type OnMenu = (at: Point) => void

/** The gestures of a row's `Control` that open its menu: a right click and a long press. */
export function menuGestures(onMenu: OnMenu) {
  function atPointer(event: GestureResponderEvent) {
    event.preventDefault?.()
    onMenu({ x: event.nativeEvent.pageX ?? 0, y: event.nativeEvent.pageY ?? 0 })
  }
  return { onLongPress: atPointer, delayLongPress: 350, onContextMenu: atPointer }
}

/** The keyboard's way to a row's menu. */
export function RowMenuButton({ name, onMenu }: { name: string; onMenu: OnMenu }) {
  const button = useRef<View>(null)
  function atButton() {
    const box = button.current?.getBoundingClientRect?.()
    onMenu({ x: box?.left ?? 0, y: box?.bottom ?? 0 })
  }
  return (
    <View ref={button} collapsable={false}>
      <IconButton icon="ellipsis" label={`更多操作：${name}`} onPress={atButton} />
    </View>
  )
}

type Props = { title: string; at: Point; entries: Maybe<Action>[]; onClose: () => void }

/** The menu of what can be done with one row. An entry closes it before it runs. */
export function RowMenu({ title, at, entries, onClose }: Props) {
  return (
    <Popover label={title} at={{ x: at.x + 8, y: at.y + 6 }} width={WIDTH} onClose={onClose}>
      <Text numberOfLines={1} className="px-2 py-1.5 text-small text-muted">
        {title}
      </Text>
      {entries.map(
        (entry) =>
          entry && (
            <PopoverEntry
              key={entry.label}
              {...entry}
              onPress={() => {
                onClose()
                entry.onPress()
              }}
            />
          ),
      )}
    </Popover>
  )
}
