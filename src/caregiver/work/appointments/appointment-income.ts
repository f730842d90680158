import { safeNumber } from '@/core/format/safe'
import type { CaregiverOrder } from '../caregiver-order'

const USUAL_SHARE = 0.65

/** Where the platform names no income yet, the caregiver's usual share of the price. */
export const appointmentIncome = ({ estimatedIncome, total_amount }: CaregiverOrder) =>
  estimatedIncome ?? Math.round(safeNumber(total_amount) * USUAL_SHARE * 100) / 100
