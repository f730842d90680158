import { type ReactNode, useState } from 'react'
import { ScrollView, View } from 'react-native'
import {
  Button,
  CheckField,
  Field,
  Inline,
  Labelled,
  Line,
  NumberField,
  Toggle,
} from '@/console/kit'
import { safeArray } from '@/core/format/safe'
import type { HomeBlock, HomeBlockType, Id } from '@/domain/home/blocks/home-block'
import type { End } from '../composition'
import type { RefData } from '../home-requests'

export type PanelProps<Type extends HomeBlockType = HomeBlockType> = {
  end: End
  block: HomeBlock<Type>
  refData: RefData
  /** Gets the fields that change. */
  onChange: (patch: Partial<HomeBlock<Type>>) => void
}

type ToggleProps = { label: string; value?: boolean; onChange: (value: boolean) => void }

/** A switch that is on unless its value is false. */
export function ToggleRow({ label, value, onChange }: ToggleProps) {
  return (
    <View className="rounded-md border border-line px-3 py-0.5">
      <Inline apart>
        <Line strong>{label}</Line>
        <Toggle label={label} value={value !== false} onChange={onChange} />
      </Inline>
    </View>
  )
}

type TextProps = {
  label: string
  value?: string
  onChange: (text: string) => void
  placeholder?: string
  hint?: string
  multiline?: boolean
}

/** The field of a text that a block need not have yet. */
export function TextField({ value, onChange, ...field }: TextProps) {
  return <Field {...field} value={value ?? ''} onChangeText={onChange} />
}

type AmountProps = { label: string; hint?: string; value: number; onChange: (text: string) => void }

/**
 * The field of an amount. It shows what is being typed until it is left: else a cleared field would
 * refill under the keys.
 */
export function AmountField({ value, onChange, ...field }: AmountProps) {
  const [typed, setTyped] = useState<string>()
  return (
    <NumberField
      {...field}
      value={typed ?? String(value)}
      onChangeText={(text) => {
        setTyped(text)
        onChange(text)
      }}
      onBlur={() => setTyped(undefined)}
    />
  )
}

export function EntryCard(props: { title: string; beside?: ReactNode; children: ReactNode }) {
  return (
    <View role="group" aria-label={props.title} className="gap-3 rounded-md border border-line p-3">
      <Inline apart>
        <Line strong>{props.title}</Line>
        {props.beside}
      </Inline>
      {props.children}
    </View>
  )
}

type CardsProps<Entry> = {
  /** Stands before each card's number. */
  name: string
  entries: Entry[] | undefined
  onChange: (entries: Entry[]) => void
  add: { label: string; entry: () => Entry }
  removeLabel: string
  beside?: (entry: Entry) => ReactNode
  children: (entry: Entry, change: (patch: Partial<Entry>) => void) => ReactNode
}

/** A list of a block, one card an entry. An entry keeps the fields that its card does not show. */
export function EntryCards<Entry>(props: CardsProps<Entry>) {
  const { name, onChange, add, removeLabel, beside, children } = props
  const entries = safeArray(props.entries)
  return (
    <>
      {entries.map((entry, at) => (
        <EntryCard key={at} title={`${name} ${at + 1}`} beside={beside?.(entry)}>
          {children(entry, (patch) =>
            onChange(entries.map((old, i) => (i === at ? { ...old, ...patch } : old))),
          )}
          <View className="-my-1 self-end">
            <Button
              kind="danger"
              label={removeLabel}
              onPress={() => onChange(entries.filter((_, i) => i !== at))}
            />
          </View>
        </EntryCard>
      ))}
      <Button label={add.label} onPress={() => onChange([...entries, add.entry()])} />
    </>
  )
}

/** Many tick boxes in a frame that scrolls. */
export function PickerList({ label, children }: { label: string; children: ReactNode }) {
  return (
    <ScrollView nestedScrollEnabled className="max-h-72 rounded-md border border-line">
      <View role="group" aria-label={label} className="px-3 py-1.5">
        {children}
      </View>
    </ScrollView>
  )
}

type Offered = { id: Id; name: string; status?: string }

type PickerProps<Choice, Entry> = {
  label: string
  hint?: string
  /** The choices; undefined while they have not been read. */
  choices: Choice[] | undefined
  value: Entry[] | undefined
  entryOf: (choice: Choice) => Entry
  onChange: (entries: Entry[]) => void
}

/** Any of many, in the order in which they were chosen. */
export function PickerField<Choice extends Offered, Entry extends { id?: Id; name?: string }>(
  props: PickerProps<Choice, Entry>,
) {
  const { label, hint, choices, entryOf, onChange } = props
  const value = safeArray(props.value)
  const is = (id?: Id) => (other: { id?: Id }) => String(other.id) === String(id)
  const drop = (id?: Id) => onChange(value.filter((entry) => !is(id)(entry)))
  // What is no longer on offer can still be taken off the page.
  const gone = choices ? value.filter(({ id }) => id !== undefined && !choices.some(is(id))) : []
  return (
    <Labelled label={label} hint={hint}>
      <PickerList label={label}>
        {gone.map(({ id, name }) => (
          <CheckField
            key={id}
            label={name ?? `#${id}`}
            end="已下架"
            value
            onChange={() => drop(id)}
          />
        ))}
        {choices?.map((choice) => (
          <CheckField
            key={choice.id}
            label={choice.name}
            end={choice.status === 'off' ? '已下架' : undefined}
            value={value.some(is(choice.id))}
            onChange={(isOn) => (isOn ? onChange([...value, entryOf(choice)]) : drop(choice.id))}
          />
        ))}
        {!choices?.length && <Line quiet>{choices ? '暂无可选项' : '列表尚未加载'}</Line>}
      </PickerList>
    </Labelled>
  )
}
