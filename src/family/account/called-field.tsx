import { type ComponentProps, useState } from 'react'
import { Field } from '@/core/ui/field'

type Props = ComponentProps<typeof Field> & {
  /** The field takes the focus, and comes into view, each time this rises. */
  calls: number
}

export function CalledField({ calls, ...field }: Props) {
  // Not when its group is only opened again.
  const [answered] = useState(calls)
  return <Field key={calls} autoFocus={calls > answered} {...field} />
}

/** Counts the calls of a form's fields. */
export function useFieldCalls<Name extends string>() {
  const [calls, setCalls] = useState<Partial<Record<Name, number>>>({})
  return {
    callsOf: (name: Name) => calls[name] ?? 0,
    call: (name: Name) => setCalls((old) => ({ ...old, [name]: (old[name] ?? 0) + 1 })),
  }
}
