import type { ReactNode } from 'react'
import { View } from 'react-native'
import { Button, IconButton } from './button'
import { Labelled, type LabelProps } from './field'
import { Line } from './line'

/** The list with the entry at `from` standing at `to`. */
export function moved<Item>(items: readonly Item[], from: number, to: number) {
  const rest = items.filter((_, at) => at !== from)
  return [...rest.slice(0, to), ...items.slice(from, from + 1), ...rest.slice(to)]
}

/** A button under the rows, and the row that it appends. */
type Adding<Row> = { label: string; row: () => Row }

type Props<Row> = LabelProps & {
  value: readonly Row[]
  onChange: (rows: Row[]) => void
  add: Adding<Row> | Adding<Row>[]
  /** The words above the rows, where those are not their name. */
  caption?: string
  /** The rows' buttons wait. With `disabled` there are none. */
  busy?: boolean
  /** Offers up and down. */
  ordered?: boolean
  most?: number
  /** The least number of rows: no more can be removed. */
  least?: number
  /** Stands before a row's number. */
  mark?: string
  empty?: string
  disabled?: boolean
  /** A row's inputs, such as a `FormRow` of `Input`s. They keep no state: rows change places. */
  children: (row: Row, change: (next: Row) => void, at: number) => ReactNode
}

/** Repeating rows of a form, to be added, removed and moved. */
export function RowsField<Row>(props: Props<Row>) {
  const { label, value, onChange, add, ordered, most, empty, disabled, busy, children } = props
  return (
    <Labelled
      {...props}
      label={props.caption ?? label}
      beside={most ? `${value.length}/${most}` : undefined}
    >
      {value.length === 0 && empty ? <Line quiet>{empty}</Line> : null}
      {value.map((row, at) => {
        const name = `${label}第 ${at + 1} 项`
        const change = (next: Row) => onChange(value.map((old, i) => (i === at ? next : old)))
        return (
          <View key={at} className="flex-row items-start gap-2 rounded-md border border-line p-2">
            <View className="h-8 min-w-5 items-center justify-center">
              <Line quiet>{`${props.mark ?? ''}${at + 1}`}</Line>
            </View>
            <View className="flex-1 gap-2">{children(row, change, at)}</View>
            {disabled ? null : (
              <View className="flex-row">
                {ordered && (
                  <>
                    <IconButton
                      icon="arrow-up"
                      label={`上移${name}`}
                      disabled={busy || at === 0}
                      onPress={() => onChange(moved(value, at, at - 1))}
                    />
                    <IconButton
                      icon="arrow-down"
                      label={`下移${name}`}
                      disabled={busy || at === value.length - 1}
                      onPress={() => onChange(moved(value, at, at + 1))}
                    />
                  </>
                )}
                {value.length > (props.least ?? 0) && (
                  <IconButton
                    icon="trash-can"
                    tone="danger"
                    label={`删除${name}`}
                    disabled={busy}
                    onPress={() => onChange(value.filter((_, i) => i !== at))}
                  />
                )}
              </View>
            )}
          </View>
        )
      })}
      {disabled ? null : (
        <View className="flex-row flex-wrap gap-2">
          {[add].flat().map((adding) => (
            <Button
              key={adding.label}
              icon="plus"
              label={adding.label}
              disabled={busy || value.length >= (most ?? Infinity)}
              onPress={() => onChange([...value, adding.row()])}
            />
          ))}
        </View>
      )}
    </Labelled>
  )
}
