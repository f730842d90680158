import { type ReactNode, useEffect, useEffectEvent, useRef } from 'react'
import { ScrollView, useWindowDimensions, View, type ViewStyle } from 'react-native'
import { type Action, Buttons, type Maybe } from './button'
import { Inline, Line } from './line'
import { useReveal } from './page'

export type Column<Row> = {
  title: string
  /** A text, or lines one below the other. */
  cell: (row: Row) => ReactNode
  /** With its padding. A `main` column has at least this, and all that is left over. */
  width: number
  main?: boolean
  /** Amounts stand at the end. */
  align?: 'end'
}

export type Keyed = { id: number | string }

export type PlainTableProps<Row> = {
  /** What the rows are, for screen readers. */
  label: string
  rows: Row[]
  columns: Column<Row>[]
  /** A row's buttons, in a last column of `actionsWidth`. Those without a kind are words alone. */
  actions?: (row: Row) => Maybe<Action>[]
  actionsWidth?: number
  /** Of `useHighlight`. */
  highlighted?: Keyed
}

const FOLDS_BELOW = 640

/**
 * Rows that are at hand, as in a dialog; a list from the backend takes `Table`. The head stays in
 * sight, and what is too wide scrolls sideways under it. At a phone's width each row is a card.
 */
export function PlainTable<Row extends Keyed>(props: PlainTableProps<Row>) {
  const { label, rows, columns, actions, actionsWidth = 120, highlighted } = props
  const isFolded = useWindowDimensions().width < FOLDS_BELOW
  const head = useRef<ScrollView>(null)
  const buttons = (row: Row) => actions && <Buttons kind="text" actions={actions(row)} />
  const markOf = (row: Row) => (highlighted?.id === row.id ? highlighted : undefined)

  if (isFolded) {
    return (
      <View role="list" aria-label={label}>
        {rows.map((row) => (
          <RowFrame key={row.id} role="listitem" mark={markOf(row)} className="gap-2 p-4">
            {columns.map((column) => (
              <View key={column.title} className="flex-row gap-3">
                <View className="w-16">
                  <Line tone="muted">{column.title}</Line>
                </View>
                <View className="flex-1 items-start gap-0.5">{contentOf(column, row)}</View>
              </View>
            ))}
            <View className="items-end">
              <Inline>{buttons(row)}</Inline>
            </View>
          </RowFrame>
        ))}
      </View>
    )
  }

  const last: Column<Row> = {
    title: '操作',
    width: actionsWidth,
    align: 'end',
    // The words of the last button end where the head's do.
    cell: (row) => <View className="-mr-2 flex-row">{buttons(row)}</View>,
  }
  const all = actions ? [...columns, last] : columns
  const sheet: ViewStyle = {
    flexDirection: 'column',
    width: '100%',
    minWidth: all.reduce((sum, { width }) => sum + width, 16),
  }
  return (
    <View role="table" aria-label={label}>
      <View className="z-10 rounded-t-[7px] bg-muted-soft web:sticky web:top-0">
        <ScrollView ref={head} horizontal scrollEnabled={false} contentContainerStyle={sheet}>
          <View role="row" className="h-9 flex-row px-2">
            {all.map((column) => (
              <Cell key={column.title} role="columnheader" column={column}>
                <Line quiet strong>
                  {column.title}
                </Line>
              </Cell>
            ))}
          </View>
        </ScrollView>
      </View>
      <ScrollView
        horizontal
        contentContainerStyle={sheet}
        scrollEventThrottle={16}
        onScroll={({ nativeEvent }) =>
          head.current?.scrollTo({ x: nativeEvent.contentOffset.x, animated: false })
        }
      >
        {rows.map((row) => (
          <RowFrame key={row.id} role="row" mark={markOf(row)} className="min-h-12 flex-row px-2">
            {all.map((column) => (
              <Cell key={column.title} role="cell" column={column}>
                {contentOf(column, row)}
              </Cell>
            ))}
          </RowFrame>
        ))}
      </ScrollView>
    </View>
  )
}

function contentOf<Row>({ cell }: Column<Row>, row: Row) {
  const content = cell(row)
  const isText = typeof content === 'string' || typeof content === 'number'
  return isText ? <Line>{content}</Line> : content
}

type RowProps = { role: 'row' | 'listitem'; mark?: Keyed; className: string; children: ReactNode }

function RowFrame({ role, mark, className, children }: RowProps) {
  const view = useRef<View>(null)
  const reveal = useReveal()
  const show = useEffectEvent(() => reveal(view.current))
  useEffect(() => {
    if (mark) show()
  }, [mark])
  return (
    <View
      ref={view}
      role={role}
      className={`border-t border-line web:transition-colors ${className} ${
        mark ? 'bg-warning-soft' : 'hover:bg-ink/3'
      }`}
    >
      {children}
      {mark ? (
        <View
          testID="highlight"
          className="pointer-events-none absolute inset-0 border-2 border-warning"
        />
      ) : null}
    </View>
  )
}

type CellProps = {
  role: 'cell' | 'columnheader'
  column: Pick<Column<never>, 'width' | 'main' | 'align'>
  children: ReactNode
}

function Cell({ role, column: { width, main, align }, children }: CellProps) {
  return (
    <View
      role={role}
      // Lines end at blanks and punctuation, not inside a name.
      className={`justify-center gap-0.5 px-2 py-1.5 web:break-keep ${align ? 'items-end' : 'items-start'}`}
      style={{ width, flexGrow: main ? width : 0 }}
    >
      {children}
    </View>
  )
}
