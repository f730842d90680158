import { useRef, useState } from 'react'
import { View } from 'react-native'
import { Icon } from '@/core/ui/icon/icon'
import { Text } from '@/core/ui/text'
import type { Action, Maybe } from './button'
import { Control } from './control'
import { Popover, PopoverEntry } from './popover'

const WIDTH = 208

type Props = { label: string; entries: Maybe<Pick<Action, 'label' | 'onPress'>>[] }

/** A menu of what is seldom needed, behind one button. An entry closes the menu before it runs. */
export function MenuButton({ label, entries }: Props) {
  const box = useRef<View>(null)
  const [isOpen, setOpen] = useState(false)
  const [at, setAt] = useState({ x: 0, y: 0 })

  function open() {
    box.current?.measureInWindow((x, y, width, height) =>
      setAt({ x: x + width - WIDTH, y: y + height + 4 }),
    )
    setOpen(true)
  }

  return (
    <View ref={box} collapsable={false}>
      <Control
        label={label}
        aria-expanded={isOpen}
        onPress={open}
        className="h-8 flex-row items-center gap-2 rounded-md border border-edge bg-surface px-3 hover:border-brand hover:bg-brand-soft"
      >
        <Text className="text-caption">{label}</Text>
        <Icon name={isOpen ? 'chevron-up' : 'chevron-down'} tone="muted" size={11} />
      </Control>
      {isOpen ? (
        <Popover label={label} at={at} width={WIDTH} onClose={() => setOpen(false)}>
          {entries.map(
            (entry) =>
              entry && (
                <PopoverEntry
                  key={entry.label}
                  label={entry.label}
                  onPress={() => {
                    setOpen(false)
                    entry.onPress()
                  }}
                />
              ),
          )}
        </Popover>
      ) : null}
    </View>
  )
}
