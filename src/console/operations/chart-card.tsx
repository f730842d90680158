import type { ComponentProps } from 'react'
import { View } from 'react-native'
import { Bars, Line, Section } from '@/console/kit'

type Props = ComponentProps<typeof Bars> & { empty?: string; footnote?: string }

/** A chart in a card that fills its row, under the chart's `label`. */
export function ChartCard({ empty, footnote, ...chart }: Props) {
  return (
    <Section title={chart.label} footnote={footnote} grows>
      {chart.bars.length > 0 ? (
        <Bars {...chart} />
      ) : (
        <View className="grow items-center justify-center py-8">
          <Line tone="muted">{empty}</Line>
        </View>
      )}
    </Section>
  )
}
