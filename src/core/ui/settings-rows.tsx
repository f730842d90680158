import { Children, cloneElement, isValidElement, type ReactNode } from 'react'
import { View } from 'react-native'
import { Card } from './card'
import type { IconName } from './icon/glyphs'
import { Icon } from './icon/icon'
import { Press } from './press'
import { Chevron } from './row'
import { Switch } from './switch'
import { Text } from './text'

type SectionProps = { title?: string; footer?: string; children?: ReactNode }

export function SettingsSection({ title, footer, children }: SectionProps) {
  const rows = Children.toArray(children).filter((child) => child !== '' && child !== 0)
  return (
    <View className="gap-2">
      {title ? (
        <Text role="heading" className="px-4 text-caption font-bold text-muted">
          {title}
        </Text>
      ) : null}
      <Card flush>
        {rows.map((row, index) =>
          isValidElement<RowProps>(row) && row.type === SettingsRow
            ? cloneElement(row, { first: index === 0 })
            : row,
        )}
      </Card>
      {footer ? <Text className="px-4 text-caption text-muted">{footer}</Text> : null}
    </View>
  )
}

type RowProps = {
  icon?: IconName
  label: string
  desc?: string
  badge?: string
  warn?: boolean
  rightText?: string
  arrow?: boolean
  onPress?: () => void
  /** True or false makes this a switch row: only the switch reacts. */
  switchValue?: boolean
  onSwitchChange?: (value: boolean) => void
  /** Whether the row is the section's first, which the section itself says. */
  first?: boolean
}

export function SettingsRow(props: RowProps) {
  const { icon, label, desc, onPress, switchValue, onSwitchChange, first = false } = props
  const isSwitch = switchValue !== undefined
  const content = (
    <>
      {icon ? (
        <View className="h-10 w-10 items-center justify-center rounded-xl bg-page">
          <Icon name={icon} tone="brand" size={18} />
        </View>
      ) : null}
      <View className="min-w-0 flex-1">
        <Text className="font-bold">{label}</Text>
        {desc ? <Text className="text-caption text-muted">{desc}</Text> : null}
      </View>
      {isSwitch ? (
        <Switch label={label} value={switchValue} onChange={(value) => onSwitchChange?.(value)} />
      ) : (
        <RowEnd {...props} />
      )}
    </>
  )
  const box = `min-h-14 flex-row items-center gap-3 px-4 py-3 ${first ? '' : 'border-t border-line'}`
  if (isSwitch || !onPress) return <View className={box}>{content}</View>
  return (
    <Press
      label={[label, desc, props.badge, props.warn && '需要处理', props.rightText]
        .filter(Boolean)
        .join('，')}
      onPress={onPress}
      // Upwards only the first row may reach out: the others would take taps meant for the row above.
      reach={{ top: first ? 8 : 0, bottom: 8, left: 8, right: 8 }}
      className={`${box} active:bg-page`}
    >
      {content}
    </Press>
  )
}

function RowEnd({ badge, warn, rightText, arrow = true }: RowProps) {
  return (
    <>
      {badge ? (
        <View className="rounded-full bg-danger-soft px-2 py-0.5">
          <Text className="text-caption font-semibold text-danger">{badge}</Text>
        </View>
      ) : null}
      {warn ? <Icon name="triangle-exclamation" tone="danger" size={14} /> : null}
      {rightText ? (
        <View className="max-w-1/2 shrink">
          <Text numberOfLines={1} className="text-caption text-muted">
            {rightText}
          </Text>
        </View>
      ) : null}
      {arrow ? <Chevron /> : null}
    </>
  )
}
