import type { OrderStatus } from '@/core/status/order-status'
import type { CarePlan, CarePlanItem, PlanSignOff } from '@/domain/care-plans/care-plan'

export interface PlanRow extends CarePlan {
  elderId: number
  elderLevelLabel?: string
  userRealName?: string
  userPhoneMasked?: string
  complianceOk: boolean
  /** When the current version was signed. */
  confirmedAt?: string
  confirmedBy?: string
}

/** How a version stood against the rules of its day; `ok` is null for an elder without a level. */
export interface Compliance {
  ok: boolean | null
  note?: string
  checks?: { label: string; value: string | number; ok: boolean; gap?: string }[]
  gaps?: string[]
}

export interface PlanDetail extends PlanRow {
  remark?: string
  compliance?: Compliance
  confirmations: (PlanSignOff & { id: number })[]
  history: {
    id: number
    version: number
    archivedAt: string
    snapshot?: { items?: CarePlanItem[] }
  }[]
  orders: {
    id: number
    order_no: string
    scheduled_date?: string | null
    status: OrderStatus
    service_count?: number
    duration_min?: number
  }[]
}

export type PlanContent = { items: Omit<CarePlanItem, 'id'>[]; remark?: string }

export type Threshold =
  'minMonthlyHours' | 'minMonthlyTimes' | 'minWeeklyTimes' | 'minSessionMinutes'

export type LevelRule = { label?: string } & Partial<Record<Threshold, number>>

/** The rules by level of disability, "0" to "5". */
export type CarePlanComplianceRules = { levels?: Record<string, LevelRule>; version?: string }

export interface PlanRequiredItem {
  id: number
  name: string
  price: number
  is_medical: boolean
  plan_required: boolean
}
