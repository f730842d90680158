import { useIsFocused } from 'expo-router'
import { useEffect, useEffectEvent } from 'react'
import { type FormErrors, useForm } from '@/core/form/use-form'

/** A form whose edits end with the visit: who comes back to its page sees what is stored. */
export function useVisitForm<Values extends object>(
  start: Values,
  errorsOf?: (values: Values) => FormErrors<Values>,
) {
  const form = useForm(start, errorsOf)
  const isFocused = useIsFocused()
  const drop = useEffectEvent(() => form.reset())
  useEffect(() => {
    if (!isFocused) drop()
  }, [isFocused])
  return form
}
