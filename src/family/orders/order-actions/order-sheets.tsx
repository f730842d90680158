import { CancelSheet } from './cancel-sheet'
import { ComplaintSheet } from './complaint-sheet'
import { RefundSheet } from './refund-sheet'
import { RescheduleSheet } from './reschedule-sheet'
import type { SheetName, SheetProps } from './use-order-actions'

const SHEETS = {
  cancel: CancelSheet,
  refund: RefundSheet,
  complaint: ComplaintSheet,
  reschedule: RescheduleSheet,
}

export function OrderSheet({ name, ...props }: SheetProps & { name: SheetName }) {
  const Named = SHEETS[name]
  return <Named {...props} />
}
