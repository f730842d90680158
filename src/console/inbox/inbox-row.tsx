import { useRef } from 'react'
import { type GestureResponderEvent, View } from 'react-native'
import { Control, IconButton, type Point } from '@/console/kit'
import { Icon } from '@/core/ui/icon/icon'
import { Tag } from '@/core/ui/status-pill'
import { Text } from '@/core/ui/text'
import { useTone } from '@/core/ui/use-tone'
import type { InboxMessage } from './inbox-requests'
import { actionLabel, kindMeta, shortTime } from './inbox-rules'

type Props = { item: InboxMessage; onOpen: () => void; onMenu: (at: Point) => void }

export function InboxRow({ item, onOpen, onMenu }: Props) {
  const { label, tone, icon } = kindMeta(item)
  const { color, bg } = useTone({ tone })
  const button = useRef<View>(null)

  function menuAtPointer(event: GestureResponderEvent) {
    event.preventDefault?.()
    onMenu({ x: event.nativeEvent.pageX, y: event.nativeEvent.pageY })
  }
  function menuAtButton() {
    const box = button.current?.getBoundingClientRect?.()
    onMenu({ x: box?.left ?? 0, y: box?.bottom ?? 0 })
  }

  return (
    <View
      className={`flex-row items-center border-t border-line pr-3 hover:bg-brand-soft ${item.read ? 'bg-muted-soft' : ''}`}
    >
      <Control
        onPress={onOpen}
        onLongPress={menuAtPointer}
        delayLongPress={350}
        {...{ onContextMenu: menuAtPointer }}
        className="flex-1 flex-row items-center gap-3 py-2.5 pr-2 pl-4"
      >
        <View
          className="h-8 w-8 items-center justify-center rounded-md"
          style={{ backgroundColor: bg }}
        >
          <Icon name={icon} tone={tone} size={14} />
          {item.read ? null : (
            <View className="absolute -top-0.5 -right-0.5 h-2 w-2 rounded-full bg-danger" />
          )}
        </View>
        <View className="flex-1 gap-0.5">
          <View className="flex-row items-center gap-2">
            <Text
              numberOfLines={1}
              className={`shrink text-caption ${item.read ? '' : 'font-semibold'}`}
            >
              {item.title}
            </Text>
            <Tag text={label} tone={tone} />
            {item.read ? null : <Tag text="未读" tone="danger" />}
          </View>
          {item.summary ? (
            <Text numberOfLines={1} className="text-small text-muted">
              {item.summary}
            </Text>
          ) : null}
        </View>
        <View className="items-end gap-0.5">
          <Text className="text-small" style={{ color }}>
            {actionLabel(item)}
          </Text>
          <View className="flex-row gap-2">
            <Text className="text-small text-muted">{item.cityName || '未归属城市'}</Text>
            <Text className="text-small text-muted">{shortTime(item.createdAt)}</Text>
          </View>
        </View>
      </Control>
      <View ref={button} collapsable={false}>
        <IconButton icon="ellipsis" label={`更多操作：${item.title}`} onPress={menuAtButton} />
      </View>
    </View>
  )
}
