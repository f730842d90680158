import { View } from 'react-native'
import type { IconName } from '@/core/ui/icon/glyphs'
import { Icon } from '@/core/ui/icon/icon'
import { Text } from '@/core/ui/text'
import type { Tone } from '@/core/ui/theme'
import { useColor } from '@/core/ui/use-color'
import { useTone } from '@/core/ui/use-tone'
import type { Maybe } from './button'
import { Grid } from './card-grid'
import { Control } from './control'
import { Line } from './line'
import { CARD } from './section'

export type Stat = {
  label: string
  value: string | number
  /** Stands small behind the figure of a tile. */
  unit?: string
  /** A quieter line under the figure. */
  note?: string
  /** Colours the figure and its icon. */
  tone?: Tone | 'price'
  icon?: IconName
  /** Leads to the rows behind the figure. */
  onPress?: () => void
}

/** Figures at a glance, in tiles of one width. `least` is a tile's least width. */
export function StatTiles({ stats, least = 160 }: { stats: Maybe<Stat>[]; least?: number }) {
  const shown = stats.filter((stat) => !!stat)
  return (
    <Grid least={least} most={shown.length}>
      {shown.map((stat) => (
        <Tile key={stat.label} {...stat} />
      ))}
    </Grid>
  )
}

function Tile({ label, value, unit, note, tone, icon, onPress }: Stat) {
  const color = useColor(tone ?? 'ink')
  const iconTone = tone === 'price' ? 'orange' : (tone ?? 'brand')
  const { bg } = useTone({ tone: iconTone })
  const look = `grow flex-row items-start gap-2 px-4 py-3 ${CARD}`
  const content = (
    <>
      <View className="flex-1 gap-0.5">
        <Text className="text-caption text-muted">{label}</Text>
        <Text selectable className="text-headline font-semibold tabular-nums" style={{ color }}>
          {value}
          {unit ? <Text className="text-caption font-normal text-muted">{` ${unit}`}</Text> : null}
        </Text>
        {note ? <Line quiet>{note}</Line> : null}
      </View>
      {icon ? (
        <View
          className="h-8 w-8 items-center justify-center rounded-md"
          style={{ backgroundColor: bg }}
        >
          <Icon name={icon} tone={iconTone} size={15} />
        </View>
      ) : null}
    </>
  )
  const name = [label, value, unit, note].filter((part) => part !== undefined).join(' ')
  return onPress ? (
    <Control label={name} onPress={() => onPress()} className={`${look} hover:border-brand`}>
      {content}
    </Control>
  ) : (
    <View role="group" aria-label={name} className={look}>
      {content}
    </View>
  )
}

/** `text` is the value in words, such as "¥1,280"; without it the bare number stands there. @public */
export type Bar = { label: string; value: number; text?: string; tone?: Tone }

type BarsProps = {
  /** What is compared, for screen readers. */
  label: string
  bars: Bar[]
  /** The value of a full bar; the greatest one, unless said. */
  max?: number
  /** Columns from left to right, for days and months. Rankings lie. */
  upright?: boolean
}

/** A plain bar chart, with each value written at its bar. @public */
export function Bars({ label, bars, max, upright = false }: BarsProps) {
  const full = max ?? Math.max(0, ...bars.map(({ value }) => value))
  const Shape = upright ? UprightBar : LyingBar
  return (
    <View role="list" aria-label={label} className={upright ? 'flex-row' : 'gap-2'}>
      {bars.map((bar, at) => (
        <Shape key={at} {...bar} share={shareOf(bar.value, full)} />
      ))}
    </View>
  )
}

/** The least value above nothing is still to be seen. */
const shareOf = (value: number, full: number) =>
  value > 0 && full > 0 ? Math.min(100, Math.max(1, (100 * value) / full)) : 0

type ShapeProps = Bar & { share: number }

function LyingBar({ label, value, text, tone = 'brand', share }: ShapeProps) {
  const backgroundColor = useColor(tone)
  return (
    <View role="listitem" className="flex-row items-center gap-3">
      <View className="w-28">
        <Line>{label}</Line>
      </View>
      <View className="h-2 flex-1 overflow-hidden rounded-full bg-muted-soft">
        <View className="h-2 rounded-full" style={{ width: `${share}%`, backgroundColor }} />
      </View>
      <View className="w-28 items-end">
        <Line>{text ?? value}</Line>
      </View>
    </View>
  )
}

/** A thin bar under a line that names its percentage. */
export function Meter({ percent, tone = 'brand' }: { percent: number; tone?: Tone }) {
  const backgroundColor = useColor(tone)
  return (
    <View aria-hidden className="h-1.5 self-stretch overflow-hidden rounded-full bg-muted-soft">
      <View className="h-1.5 rounded-full" style={{ width: `${percent}%`, backgroundColor }} />
    </View>
  )
}

const COLUMN_HEIGHT = 128

function UprightBar({ label, value, text, tone = 'brand', share }: ShapeProps) {
  const backgroundColor = useColor(tone)
  return (
    <View role="listitem" className="flex-1 items-center gap-1 rounded-md hover:bg-ink/3">
      <View className="h-38 items-center justify-end gap-1 self-stretch border-b border-edge">
        <Text className="text-center text-small tabular-nums">{text ?? value}</Text>
        <View
          className="w-3/5 max-w-10 rounded-t-sm"
          style={{ height: (COLUMN_HEIGHT * share) / 100, backgroundColor }}
        />
      </View>
      <Text className="text-center text-small text-muted tabular-nums">{label}</Text>
    </View>
  )
}

type FiguresProps = { figures: Pick<Stat, 'label' | 'value' | 'tone'>[]; muted?: boolean }

/** Figures in a row inside a card, each under its label. `muted` is for what is switched off. */
export function Figures({ figures, muted }: FiguresProps) {
  return (
    <View className="flex-row flex-wrap gap-x-4 gap-y-2">
      {figures.map((figure) => (
        <Figure key={figure.label} {...figure} tone={muted ? 'muted' : figure.tone} />
      ))}
    </View>
  )
}

function Figure({ label, value, tone }: Stat) {
  const color = useColor(tone ?? 'ink')
  return (
    <View role="group" aria-label={`${label} ${value}`} className="grow gap-0.5">
      <Line quiet>{label}</Line>
      <Text selectable className="text-title font-semibold tabular-nums" style={{ color }}>
        {value}
      </Text>
    </View>
  )
}
