import type { ReactNode } from 'react'
import { View } from 'react-native'
import type { IconName } from '@/core/ui/icon/glyphs'
import { Icon } from '@/core/ui/icon/icon'
import { Text } from '@/core/ui/text'
import type { Tone } from '@/core/ui/theme'
import { useTone } from '@/core/ui/use-tone'
import { Line } from './line'

export const CARD = 'rounded-lg border border-line bg-surface'

type HeadingProps = {
  title?: string
  /** A quieter line under the title. */
  note?: string
  icon?: IconName
  /** The tone of the icon. */
  tone?: Tone
  /** Colours the heading of what went wrong or was forced. */
  danger?: boolean
}

type Props = HeadingProps & {
  /** Stands on the title's line: a count, a filter, buttons. */
  beside?: ReactNode
  footnote?: string
  /** Makes the card as high as its neighbours in a `Grid`. */
  grows?: boolean
  /** Frames the card in red: what is set in it can do harm. */
  risky?: boolean
  children: ReactNode
}

/** A card of the page. */
export function Section({ beside, footnote, risky, grows, children, ...heading }: Props) {
  return (
    <View
      className={`gap-3 p-4 ${grows ? 'grow' : ''} ${risky ? 'rounded-lg border border-danger bg-surface' : CARD}`}
    >
      {beside ? (
        <View className="flex-row flex-wrap items-center gap-x-4 gap-y-2">
          <View>
            <Heading {...heading} />
          </View>
          {beside}
        </View>
      ) : (
        <Heading {...heading} />
      )}
      {children}
      {footnote ? <Line quiet>{footnote}</Line> : null}
    </View>
  )
}

export function Heading({ title, note, icon, tone = 'brand', danger }: HeadingProps) {
  const { bg } = useTone({ tone })
  if (!title) return null
  return (
    <View className="flex-row gap-3">
      {icon ? (
        <View
          className="h-8 w-8 items-center justify-center rounded-md"
          style={{ backgroundColor: bg }}
        >
          <Icon name={icon} tone={tone} size={15} />
        </View>
      ) : null}
      <View className="shrink grow justify-center gap-0.5">
        <Text
          role="heading"
          aria-level={2}
          className={`font-semibold ${danger ? 'text-danger' : ''}`}
        >
          {title}
        </Text>
        {note ? <Line quiet>{note}</Line> : null}
      </View>
    </View>
  )
}
