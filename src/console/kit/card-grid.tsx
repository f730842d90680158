import { Children, type ReactNode, useLayoutEffect, useRef, useState } from 'react'
import { View } from 'react-native'
import type { Link } from '@/core/router/safe-router'
import { type Action, Buttons, type Maybe } from './button'
import { ListFrame, type ListFrameProps } from './list-frame'
import type { Keyed } from './plain-table'
import { RowFrame } from './row-frame'

const GAP = 16

type GridProps = { least: number; most?: number; children: ReactNode }

/** Its children in equal columns: as many as fit with `least` px each, and `most` at most. */
export function Grid({ least, most = Infinity, children }: GridProps) {
  const view = useRef<View>(null)
  const [width, setWidth] = useState(0)
  // The width is measured before paint: what scrolls to a row below would else measure a page on
  // which the tiles are still stacked.
  useLayoutEffect(() => setWidth(view.current?.getBoundingClientRect?.().width ?? 0), [])
  const columns = Math.max(1, Math.min(most, Math.floor(width / (least + GAP))))
  return (
    <View
      ref={view}
      // A page that is hidden measures 0, and is to come back as it was.
      onLayout={({ nativeEvent: { layout } }) => layout.width > 0 && setWidth(layout.width)}
      className={`-m-2 flex-row flex-wrap ${width ? '' : 'web:opacity-0'}`}
    >
      {Children.map(children, (child) =>
        child ? (
          <View className="p-2" style={{ width: `${100 / columns}%` }}>
            {child}
          </View>
        ) : null,
      )}
    </View>
  )
}

type Props<Row> = ListFrameProps<Row> & {
  /** What the cards are, for screen readers. */
  label: string
  /** What stands in a row's card, from top to bottom. */
  card: (row: Row) => ReactNode
  /** The least width of a card; Infinity puts them one below the other. */
  least?: number
  /** The buttons at a card's foot. Those without a kind are words alone. */
  actions?: (row: Row) => Maybe<Action>[]
  /** The row that `useHighlight` points at. */
  highlighted?: Keyed
  /** The page that a click anywhere on a card opens, or Enter on it. Its buttons keep their own presses. */
  cardLink?: (row: Row) => Link
}

/** A list whose rows have pictures or nested content. Plain records are a `Table`. */
export function CardGrid<Row extends Keyed>(props: Props<Row>) {
  const { label, card, least = 320, actions, highlighted, cardLink, ...frame } = props
  const cardOf = (row: Row) => {
    const buttons = actions?.(row).filter(Boolean) ?? []
    return (
      <RowFrame
        key={row.id}
        role="listitem"
        mark={highlighted?.id === row.id ? highlighted : undefined}
        {...cardLink?.(row)}
        className="grow rounded-lg border"
      >
        <View className="grow gap-2 p-4">{card(row)}</View>
        {buttons.length > 0 ? (
          <View className="flex-row flex-wrap justify-end gap-1 border-t border-line px-2 py-1.5">
            <Buttons kind="text" actions={buttons} />
          </View>
        ) : null}
      </RowFrame>
    )
  }
  return (
    <ListFrame {...frame}>
      {(rows) => (
        <View
          role="list"
          aria-label={label}
          className={`px-4 pb-4 ${frame.heading || frame.toolbar ? '' : 'pt-4'}`}
        >
          <Grid least={least}>{rows.map(cardOf)}</Grid>
        </View>
      )}
    </ListFrame>
  )
}
