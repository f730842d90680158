import { useState } from 'react'
import { View } from 'react-native'
import { Icon } from '@/core/ui/icon/icon'
import { Text } from '@/core/ui/text'
import { type Action, Buttons, type Maybe } from './button'
import { Control } from './control'
import { Line } from './line'

export type Selection<Row> = {
  /** The ticked rows, in the order of the ticks. A row that has left the list is not among them. */
  rows: Row[]
  isAll: boolean
  /** Whether there is a row that can be ticked. */
  hasChoice: boolean
  canTick: (row: Row) => boolean
  has: (row: Row) => boolean
  toggle: (row: Row) => void
  /** Ticks all, or none when all are ticked. */
  toggleAll: () => void
  clear: () => void
}

/** The ticks on some rows. Hand them to the table as `selection`, and to its `BatchBar`. */
export function useSelection<Row extends { id: number | string }>(
  shown: Row[] | undefined,
  canTick: (row: Row) => boolean = () => true,
): Selection<Row> {
  const [ids, setIds] = useState<Row['id'][]>([])
  const open = (shown ?? []).filter(canTick)
  const has = (row: Row) => ids.includes(row.id)
  const byId = new Map(open.map((row) => [row.id, row]))
  const rows = ids.flatMap((id) => byId.get(id) ?? [])
  // A tick that went out of sight must not come back with its row.
  if (rows.length < ids.length) setIds(rows.map(({ id }) => id))
  const isAll = rows.length > 0 && rows.length === open.length
  return {
    rows,
    isAll,
    hasChoice: open.length > 0,
    canTick,
    has,
    toggle: ({ id }) =>
      setIds((old) => (old.includes(id) ? old.filter((one) => one !== id) : [...old, id])),
    toggleAll: () => setIds(isAll ? [] : open.map(({ id }) => id)),
    clear: () => setIds([]),
  }
}

/** `useSelection` whose ticks outlast pages, filters and reloads, until they are cleared. */
export function useLastingSelection<Row extends { id: number | string }>(
  shown: Row[] | undefined,
  canTick: (row: Row) => boolean,
): Selection<Row> {
  const [rows, setRows] = useState<Row[]>([])
  const open = (shown ?? []).filter(canTick)
  const isIn = (some: Row[], row: Row) => some.some(({ id }) => id === row.id)
  const without = (some: Row[], gone: Row[]) => some.filter((row) => !isIn(gone, row))
  const isAll = open.length > 0 && without(open, rows).length === 0
  return {
    rows,
    isAll,
    hasChoice: open.length > 0,
    canTick,
    has: (row) => isIn(rows, row),
    toggle: (row) => setRows((old) => (isIn(old, row) ? without(old, [row]) : [...old, row])),
    toggleAll: () => setRows(isAll ? without(rows, open) : [...rows, ...without(open, rows)]),
    clear: () => setRows([]),
  }
}

type TickProps = {
  label: string
  checked: boolean | 'mixed'
  onPress: () => void
  disabled?: boolean
  showsLabel?: boolean
}

function Tick({ label, checked, onPress, disabled, showsLabel }: TickProps) {
  return (
    <Control
      role="checkbox"
      label={label}
      aria-checked={checked}
      disabled={disabled}
      onPress={onPress}
      className={`-ml-2 h-8 flex-row items-center gap-2 rounded-md px-2 ${
        disabled ? 'opacity-50' : 'hover:bg-ink/8'
      }`}
    >
      <View
        className={`h-4 w-4 items-center justify-center rounded-sm border ${
          checked ? 'border-brand bg-brand' : 'border-muted bg-surface'
        }`}
      >
        {checked ? (
          <Icon name={checked === 'mixed' ? 'minus' : 'check'} tone="surface" size={10} />
        ) : null}
      </View>
      {showsLabel ? <Text className="text-caption">{label}</Text> : null}
    </Control>
  )
}

/** A row's tick box, if it can have one. A table draws it by itself; a card puts it where it likes. */
export function RowTick<Row>({ selection, row }: { selection: Selection<Row>; row: Row }) {
  if (!selection.canTick(row)) return null
  return <Tick label="选择" checked={selection.has(row)} onPress={() => selection.toggle(row)} />
}

type BarProps<Row> = {
  selection: Selection<Row>
  /** The words of the box that ticks all; false leaves it out. */
  all?: string | false
  /** The count of the ticks; "已选 2 项", unless said. */
  text?: string
  /** What can be done with the ticked rows, while there are any and none of these is busy. */
  actions?: Maybe<Action>[]
}

/** A list's `toolbar`: ticks all, counts the ticks, and offers what can be done with them. */
export function BatchBar<Row>({ selection, all = '全选', text, actions = [] }: BarProps<Row>) {
  const count = selection.rows.length
  const isBusy = actions.some((action) => action && action.busy === true)
  return (
    <View className="min-h-8 flex-row flex-wrap items-center gap-2">
      {all ? (
        <Tick
          showsLabel
          label={all}
          checked={selection.isAll || (count > 0 && 'mixed')}
          disabled={isBusy || !selection.hasChoice}
          onPress={selection.toggleAll}
        />
      ) : null}
      <View className="grow">
        <Line tone="muted">{text ?? `已选 ${count} 项`}</Line>
      </View>
      <Buttons
        actions={actions.map(
          (action) => action && { ...action, disabled: action.disabled || isBusy || count === 0 },
        )}
      />
    </View>
  )
}
