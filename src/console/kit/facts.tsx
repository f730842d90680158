import { View } from 'react-native'
import type { Maybe } from './button'
import { Composed, Inline, Line } from './line'

/** One detail of a record. `wide` takes a line of its own. */
export type Fact = {
  label: string
  value: string
  wide?: boolean
  tone?: 'muted' | 'success' | 'danger'
}

/** A record's details as "label：value", in two columns where there is room for them. */
export function Facts({ facts }: { facts: Maybe<Fact>[] }) {
  return (
    <View className="-mx-2 -my-1 flex-row flex-wrap">
      {facts.map(
        (fact) =>
          fact && (
            <View
              key={fact.label}
              className={`grow px-2 py-1 ${fact.wide ? 'w-full' : 'w-1/2 min-w-64'}`}
            >
              <Line tone={fact.tone}>
                <Line tone="muted">{fact.label}：</Line>
                {fact.value}
              </Line>
            </View>
          ),
      )}
    </View>
  )
}

const DOTS = {
  brand: 'bg-brand',
  success: 'bg-success',
  warning: 'bg-warning',
  danger: 'bg-danger',
  muted: 'bg-faint',
}

/** Something that has happened. `reason` stands in red between its title and its text. */
type Entry = {
  id: number | string
  title: string
  text: string
  dot?: keyof typeof DOTS
  reason?: string
  /** The time, at the far end of the title's line. */
  time?: string
  /** What somebody said, as a last line. */
  remark?: string
  /** Marks this entry alone in red. */
  danger?: boolean
}

/** What happened, from top to bottom. */
export function Timeline({ entries, danger }: { entries: Entry[]; danger?: boolean }) {
  return (
    <View role="list">
      {entries.map((entry, at) => {
        const { id, title, text, reason, time, remark, danger: isRed = danger } = entry
        const { dot = isRed ? 'danger' : 'brand' } = entry
        const isLast = at === entries.length - 1
        return (
          <View key={id} role="listitem" className="flex-row gap-3">
            <View className="items-center pt-1.5">
              <View className={`h-2 w-2 rounded-full ${DOTS[dot]}`} />
              {isLast ? null : <View className="mt-1 -mb-0.5 w-px flex-1 bg-edge" />}
            </View>
            <View className={`flex-1 gap-0.5 ${isLast ? '' : 'pb-3'}`}>
              <Inline apart>
                <Line strong tone={isRed ? 'danger' : 'ink'}>
                  {title}
                </Line>
                {time ? <Line quiet>{time}</Line> : null}
              </Inline>
              {reason ? <Line tone="danger">{reason}</Line> : null}
              <Line quiet>{text && <Composed parts={text.split(' ｜ ')} />}</Line>
              {remark ? <Line>{remark}</Line> : null}
            </View>
          </View>
        )
      })}
    </View>
  )
}
