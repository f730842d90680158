import { useIsFocused } from 'expo-router'
import { useEffect, useEffectEvent } from 'react'
import { useLeaveQuestion } from '@/core/form/unsaved-input'
import { type FormErrors, useForm } from '@/core/form/use-form'

/**
 * A form whose edits end with the visit: leaving its page asks first, and who comes back sees what
 * is stored.
 */
export function useVisitForm<Values extends object>(
  start: Values,
  errorsOf?: (values: Values) => FormErrors<Values>,
) {
  const form = useForm(start, errorsOf)
  useLeaveQuestion(form.isChanged, '设置尚未保存')
  const isFocused = useIsFocused()
  const drop = useEffectEvent(() => form.reset())
  useEffect(() => {
    if (!isFocused) drop()
  }, [isFocused])
  return form
}
