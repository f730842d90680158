import { type ReactNode, useId, useRef } from 'react'
import { ScrollView, useWindowDimensions, View, type ViewStyle } from 'react-native'
import type { Link } from '@/core/router/safe-router'
import { type Action, Buttons, type Maybe, RowName } from './button'
import { Inline, Line } from './line'
import { RowFrame } from './row-frame'
import { RowTick, type Selection } from './selection'

export type Column<Row> = {
  title: string
  /** Gives a row's cell: a text, or lines one below the other. */
  cell: (row: Row) => ReactNode
  /** The width, with its padding. A `main` column has at least this, and all that is left over. */
  width: number
  main?: boolean
  /** Where the cells stand: amounts stand at the end. */
  align?: 'end'
  /** The column's cells are inputs that must be filled in. */
  required?: boolean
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
  /** The row that `useHighlight` points at. */
  highlighted?: Keyed
  /** A click anywhere on a row, or Enter on it. Its buttons keep their own presses. */
  onRowPress?: (row: Row) => void
  /** The page to which a row leads: unlike `onRowPress`, a second tab can open it too. */
  rowLink?: (row: Row) => Link | undefined
  /** Gives what stands under a row, as wide as the table: a reason, a reply, or what it unfolds. */
  note?: (row: Row) => ReactNode
  /** Tells of a row that it has waited too long: it stands on red. */
  isUrgent?: (row: Row) => boolean
  /** Rows of two lines stand closer, for lists of which as many as possible must be in sight. */
  dense?: boolean
  /** Gives what stands in the place of a row's buttons: who has decided, say. */
  insteadOfActions?: (row: Row) => ReactNode
  /** The ticks of `useSelection`: with them the rows get tick boxes. */
  selection?: Selection<Row> | false
}

const FOLDS_BELOW = 640

/**
 * A table of rows that are at hand, as in a dialog; a list from the backend takes `Table`. The head
 * stays in sight, and what is too wide scrolls sideways under it. At a phone's width each row is a
 * card.
 */
export function PlainTable<Row extends Keyed>(props: PlainTableProps<Row>) {
  const { label, rows, columns, actions, actionsWidth = 120, highlighted } = props
  const { onRowPress, rowLink, note, selection, isUrgent, insteadOfActions, dense } = props
  const isFolded = useWindowDimensions().width < FOLDS_BELOW
  const head = useRef<ScrollView>(null)
  const id = useId()
  const buttons = (row: Row) => actions && <Buttons kind="text" actions={actions(row)} />
  const tick = (row: Row) => selection && <RowTick selection={selection} row={row} />
  const frameOf = (row: Row) => ({
    mark: highlighted?.id === row.id ? highlighted : undefined,
    tint:
      selection !== false && selection?.has(row)
        ? ('ticked' as const)
        : isUrgent?.(row) && ('urgent' as const),
    onPress: onRowPress && (() => onRowPress(row)),
    ...rowLink?.(row),
  })

  if (isFolded) {
    return (
      <View role="list" aria-label={label}>
        {rows.map((row) => (
          <RowFrame key={row.id} role="listitem" {...frameOf(row)} className="gap-2 border-t p-4">
            {tick(row)}
            {columns.map((column) => (
              <View key={column.title} className="flex-row gap-3">
                <View className="w-16">
                  <Line tone="muted">{column.title}</Line>
                </View>
                <View className="flex-1 items-start gap-0.5">{written(column.cell(row))}</View>
              </View>
            ))}
            <Note>{note?.(row)}</Note>
            <View className="items-end">
              <Inline>{written(insteadOfActions?.(row)) || buttons(row)}</Inline>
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
    cell: (row) =>
      insteadOfActions?.(row) || (
        <View className="-mr-2 flex-row flex-wrap justify-end">{buttons(row)}</View>
      ),
  }
  const first: Column<Row> = { title: '选择', width: 48, cell: tick }
  const all = [...(selection ? [first] : []), ...columns, ...(actions ? [last] : [])]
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
                  {column.required ? <Line tone="danger"> *</Line> : null}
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
          <RowFrame key={row.id} role="row" {...frameOf(row)} className="border-t px-2">
            <View className={`flex-row ${dense ? 'min-h-10' : 'min-h-12'}`}>
              {all.map((column) => (
                <Cell
                  key={column.title}
                  id={column === columns[0] ? `${id}-${row.id}` : undefined}
                  role="cell"
                  column={column}
                  dense={dense}
                >
                  <RowName value={column === last ? `${id}-${row.id}` : undefined}>
                    {written(column.cell(row))}
                  </RowName>
                </Cell>
              ))}
            </View>
            <Note isCell>{note?.(row)}</Note>
          </RowFrame>
        ))}
      </ScrollView>
    </View>
  )
}

function written(content: ReactNode) {
  const isText = typeof content === 'string' || typeof content === 'number'
  return isText ? <Line>{content}</Line> : content
}

function Note({ isCell, children }: { isCell?: boolean; children: ReactNode }) {
  if (!children) return null
  return (
    // Of no width of its own, so that a long note wraps instead of widening the table.
    <View
      role={isCell ? 'cell' : undefined}
      className={`gap-1 ${isCell ? 'w-0 min-w-full px-2 pb-2' : ''}`}
    >
      {typeof children === 'string' ? <Line quiet>{children}</Line> : children}
    </View>
  )
}

type CellProps = {
  id?: string
  role: 'cell' | 'columnheader'
  column: Pick<Column<never>, 'width' | 'main' | 'align'>
  dense?: boolean
  children: ReactNode
}

function Cell({ id, role, column: { width, main, align }, dense, children }: CellProps) {
  return (
    <View
      id={id}
      role={role}
      // Lines end at blanks and punctuation, not inside a name.
      className={`justify-center px-2 web:break-keep ${dense ? 'py-px' : 'gap-0.5 py-1.5'} ${
        align ? 'items-end' : 'items-start'
      }`}
      style={{ width, flexGrow: main ? width : 0 }}
    >
      {children}
    </View>
  )
}
