import { centsToYuan, yuanToCents } from '@/core/format/format'
import type { CaregiverOrder } from '../caregiver-order'

const USUAL_PERCENT = 65

/**
 * What an appointment earns. Where the platform names no income yet, it is the caregiver's usual
 * share of the price.
 */
export const appointmentIncome = ({ estimatedIncome, total_amount }: CaregiverOrder) =>
  estimatedIncome ?? centsToYuan((yuanToCents(total_amount) * USUAL_PERCENT) / 100)
