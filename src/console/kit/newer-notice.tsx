import { type NewerForm, newerValues } from '@/core/form/newer-values'
import { Notice } from './notice'

/** Nothing while no colleague has saved the same record: it is also the `foot` of a `Drawer`. */
export function newerNotice(form: NewerForm) {
  const newer = newerValues(form, '同事')
  return (
    newer && (
      <Notice tone="warning" action={newer.action}>
        {newer.text}
      </Notice>
    )
  )
}
