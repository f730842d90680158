import type { ReactNode } from 'react'
import { View } from 'react-native'
import { Inline, Line, Meter, Section } from '@/console/kit'
import { Text } from '@/core/ui/text'
import type { Tone } from '@/core/ui/theme'
import { useTone } from '@/core/ui/use-tone'
import { shareOf } from './hub-formats'

type Row = { title: string; value?: number; text: string; tag?: ReactNode; facts?: string[] }

type Props = {
  title: string
  /** The rows, the best first. */
  rows: Row[]
  empty: string
  tone?: Tone
  beside?: string
}

export function Ranking({ title, rows, empty, tone = 'brand', beside }: Props) {
  return (
    <Section title={title} beside={beside && <Line quiet>{beside}</Line>} grows>
      {rows.length === 0 ? (
        <View className="grow items-center justify-center py-8">
          <Line tone="muted">{empty}</Line>
        </View>
      ) : (
        <View role="list" aria-label={title} className="gap-4">
          {rows.map((row, at) => (
            <View key={at} role="listitem" className="flex-row gap-3">
              <Rank rank={at + 1} tone={tone} />
              <View className="flex-1 gap-1">
                <View className="flex-row items-center gap-2">
                  <Line lines={1}>{row.title}</Line>
                  {row.tag ? <View>{row.tag}</View> : null}
                  <View className="ml-auto">
                    <Line strong>{row.text}</Line>
                  </View>
                </View>
                {row.facts ? (
                  <Inline>
                    {row.facts.map((fact) => (
                      <Line key={fact} quiet>
                        {fact}
                      </Line>
                    ))}
                  </Inline>
                ) : null}
                <View className={at < 3 ? undefined : 'opacity-60'}>
                  <Meter percent={shareOf(row.value, rows[0]?.value)} tone={tone} />
                </View>
              </View>
            </View>
          ))}
        </View>
      )}
    </Section>
  )
}

function Rank({ rank, tone }: { rank: number; tone: Tone }) {
  const { color, bg } = useTone(rank <= 3 ? { tone, solid: true } : { tone: 'muted' })
  return (
    <View
      className="h-6 min-w-6 items-center justify-center rounded-md"
      style={{ backgroundColor: bg }}
    >
      <Text className="text-small font-semibold tabular-nums" style={{ color }}>
        {rank}
      </Text>
    </View>
  )
}
