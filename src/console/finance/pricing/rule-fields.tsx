import { Chips, FormRow, NumberField } from '@/console/kit'
import { type Model, PARTY_NAMES, partiesOf, type Shares } from './share-forms'
import type { TextsById } from './typed-rules'

type Named = { id: number; name: string }

type SharesProps = {
  model: Model
  value: Shares
  onChange: (changes: Partial<Shares>) => void
  editable: boolean
}

export function ShareFields({ model, value, onChange, editable }: SharesProps) {
  const parties = partiesOf(model)
  return (
    <FormRow columns={parties.length}>
      {parties.map((party) => (
        <NumberField
          key={party}
          label={`${PARTY_NAMES[party]}（%）`}
          editable={editable}
          value={value[party]}
          onChangeText={(text) => onChange({ [party]: text })}
        />
      ))}
    </FormRow>
  )
}

type ByIdProps = {
  options: Named[]
  value: TextsById
  onChange: (texts: TextsById) => void
  unit: string
  editable: boolean
}

/** A number for each option that has one of its own. */
export function NumbersById({ options, value, onChange, unit, editable }: ByIdProps) {
  return (
    <FormRow columns={3}>
      {options.map(({ id, name }) => (
        <NumberField
          key={id}
          label={name}
          placeholder="—"
          suffix={unit}
          editable={editable}
          value={value[id] ?? ''}
          onChangeText={(text) => onChange({ ...value, [id]: text })}
        />
      ))}
    </FormRow>
  )
}

type ChipsProps<Key> = {
  label: string
  choices: readonly { key: Key; label: string }[]
  value: Key
  onChange: (key: Key) => void
  editable: boolean
}

/** One line of a rule's card. */
export function RuleChips<Key extends string | number>(props: ChipsProps<Key>) {
  const choices = props.choices.map((choice) => ({ ...choice, disabled: !props.editable }))
  return <Chips {...props} choices={choices} labelWidth={60} />
}

export const choicesOf = (options: Named[]) =>
  options.map(({ id, name }) => ({ key: id, label: name }))
