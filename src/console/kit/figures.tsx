import { type ReactNode, useRef } from 'react'
import { ScrollView, View } from 'react-native'
import type { IconName } from '@/core/ui/icon/glyphs'
import { Icon } from '@/core/ui/icon/icon'
import { StatusPill } from '@/core/ui/status-pill'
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
  /** Stands last in a tile: a comparison, say. */
  foot?: ReactNode
  /** Colours the figure and its icon. */
  tone?: Tone | 'price'
  icon?: IconName
  /** Leads to the rows behind the figure. */
  onPress?: () => void
}

type TilesProps = { stats: Maybe<Stat>[]; least?: number; most?: number }

/** Figures at a glance, in tiles of one width. `least` is a tile's least width, `most` a row's most. */
export function StatTiles({ stats, least = 160, most }: TilesProps) {
  const shown = stats.filter((stat) => !!stat)
  // Side by side with four others, an amount of five digits would break into two lines.
  const isTight = shown.length > 4 && shown.some(({ value }) => `${value}`.length > 9)
  return (
    <Grid least={least} most={most ?? shown.length}>
      {shown.map((stat) => (
        <Tile key={stat.label} isTight={isTight} {...stat} />
      ))}
    </Grid>
  )
}

type TileProps = Stat & { isTight: boolean }

function Tile({ label, value, unit, note, foot, tone, icon, onPress, isTight }: TileProps) {
  const color = useColor(tone ?? 'ink')
  const iconTone = tone === 'price' ? 'orange' : (tone ?? 'brand')
  const { bg } = useTone({ tone: iconTone })
  const look = `grow flex-row items-start gap-2 px-4 py-3 ${CARD}`
  const content = (
    <>
      <View className="flex-1 gap-0.5 web:break-keep">
        <Text className="text-caption text-muted">{label}</Text>
        <Text
          selectable
          className={`${isTight ? 'text-title' : 'text-headline'} font-semibold tabular-nums`}
          style={{ color }}
        >
          {value}
          {unit ? <Text className="text-caption font-normal text-muted">{` ${unit}`}</Text> : null}
        </Text>
        {note ? <Line quiet>{note}</Line> : null}
        {foot}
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

export type Bar = {
  label: string
  value: number
  /** The value in words, such as "¥1,280"; without it the bare number stands there. */
  text?: string
  tone?: Tone
  /** The bar's length in percent, where that does not follow from the value. */
  share?: number
  /** The place in a ranking, before the label. Only horizontal bars show it. */
  rank?: number
  /** The label is a status, and a horizontal bar shows it as one. */
  isStatus?: boolean
}

type BarsProps = {
  /** What is compared, for screen readers. */
  label: string
  bars: Bar[]
  /** The value of a full bar; the greatest one, unless said. */
  max?: number
  /** Bars that stand side by side, for days and months. Rankings are horizontal. */
  vertical?: boolean
  /** How high a full vertical bar is. */
  height?: number
}

/** A bar chart, with each value written at its bar. Too many vertical bars scroll, from the last. */
export function Bars({ label, bars, max, vertical = false, height = 128 }: BarsProps) {
  const scroller = useRef<ScrollView>(null)
  const full = max ?? Math.max(0, ...bars.map(({ value }) => value))
  const shapes = bars.map((bar) => ({ ...bar, share: bar.share ?? shareOf(bar.value, full) }))
  if (!vertical) {
    return (
      <View role="list" aria-label={label} className="gap-2">
        {shapes.map((shape, at) => (
          <HorizontalBar key={at} {...shape} />
        ))}
      </View>
    )
  }
  // A name may reach under its neighbours where only some columns are named.
  const isSparse = bars.some((bar) => !bar.label)
  const texts = bars.flatMap((bar) => [`${bar.text ?? bar.value}`, isSparse ? '' : bar.label])
  const minWidth = Math.max(14, ...texts.map(({ length }) => 9 * length - 2))
  return (
    <ScrollView
      ref={scroller}
      onContentSizeChange={() => scroller.current?.scrollToEnd({ animated: false })}
      horizontal
      tabIndex={0}
      contentContainerClassName="grow items-end"
    >
      <View role="list" aria-label={label} className={`grow flex-row ${isSparse ? 'pl-3' : ''}`}>
        {shapes.map((shape, at) => (
          <VerticalBar
            key={at}
            {...shape}
            height={height}
            minWidth={minWidth}
            isSparse={isSparse}
          />
        ))}
      </View>
    </ScrollView>
  )
}

/** A bar's length in percent. The least value above nothing is still to be seen. */
const shareOf = (value: number, full: number) =>
  value > 0 && full > 0 ? Math.min(100, Math.max(1, (100 * value) / full)) : 0

type ShapeProps = Bar & { share: number }

function HorizontalBar({ label, value, text, tone = 'brand', share, rank, isStatus }: ShapeProps) {
  const backgroundColor = useColor(tone)
  return (
    <View role="listitem" className="flex-row items-center gap-3">
      <View className="w-32 flex-row gap-2">
        {rank ? (
          <View className="w-5">
            <Line strong tone={rank <= 3 ? 'warning' : 'muted'}>
              {rank}
            </Line>
          </View>
        ) : null}
        {isStatus ? (
          <StatusPill status={{ text: label, tone }} />
        ) : (
          <Line lines={rank ? 1 : undefined}>{label}</Line>
        )}
      </View>
      <View className="h-2 flex-1 overflow-hidden rounded-full bg-muted-soft">
        <View className="h-2 rounded-full" style={{ width: `${share}%`, backgroundColor }} />
      </View>
      <View className={`items-end ${text ? 'w-24' : 'w-12'}`}>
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

type ColumnProps = ShapeProps & { height: number; minWidth: number; isSparse: boolean }

function VerticalBar({ label, value, text, tone = 'brand', share, ...column }: ColumnProps) {
  const { height, minWidth, isSparse } = column
  const backgroundColor = useColor(value > 0 ? tone : 'edge')
  return (
    <View
      role="listitem"
      className="flex-1 items-center gap-1 rounded-md hover:bg-ink/3"
      style={{ minWidth }}
    >
      <View
        className="items-center justify-end gap-1 self-stretch border-b border-edge"
        style={{ height: height + 24 }}
      >
        <Text className={`text-center text-small tabular-nums ${value > 0 ? '' : 'text-muted'}`}>
          {text ?? value}
        </Text>
        <View
          className="w-3/5 max-w-10 rounded-t-sm"
          style={{ height: (height * share) / 100, backgroundColor }}
        />
      </View>
      <View className="min-h-5 items-center self-stretch">
        {label ? (
          <Text
            className={`text-center text-small text-muted tabular-nums ${isSparse ? 'absolute w-10' : ''}`}
          >
            {label}
          </Text>
        ) : null}
      </View>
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
