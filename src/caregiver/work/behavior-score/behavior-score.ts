import type { StatusEntry } from '@/core/status/status'

export interface BehaviorScore {
  behavior_score?: number
  /** A key of `SCORE_LEVELS`. */
  current_level?: string
  dispatch_blocked?: boolean
  withdraw_blocked?: boolean
  logs?: BehaviorScoreLog[]
}

export interface BehaviorScoreLog {
  id: number
  event_type: string
  reason?: string
  score_delta: number
  score_before: number
  score_after: number
  created_at: string
}

const SCORE_LEVELS = {
  S: { text: 'S级', tone: 'success', description: '优先派单、高价专属单、提现额度+50%' },
  A: { text: 'A级', tone: 'sky', description: '正常派单、全范围接单' },
  B: { text: 'B级', tone: 'warning', description: '派单量削减50%、仅10公里内、提现限额' },
  C: { text: 'C级', tone: 'orange', description: '派单量削减70%、仅15公里内、强制培训' },
  D: { text: 'D级', tone: 'danger', description: '已冻结接单与提现权限' },
} as const satisfies Record<string, StatusEntry & { description: string }>

export type ScoreLevel = keyof typeof SCORE_LEVELS

export const scoreLevel = (level: string) => SCORE_LEVELS[level as ScoreLevel] ?? SCORE_LEVELS.A

const EVENT_NAMES = {
  order_good_review: '订单好评',
  order_excellent_review: '优质评价',
  exam_pass_excellent: '考核优秀',
  month_no_complaint: '月度无投诉',
  complaint_valid: '有效投诉',
  complaint_serious: '严重投诉',
  order_cancel: '取消订单',
  service_violation: '服务违规',
  exam_cheat: '考试作弊',
  manual_adjust: '人工调整',
}

export type ScoreEvent = keyof typeof EVENT_NAMES

export const eventName = (type: string) => EVENT_NAMES[type as ScoreEvent] ?? type

/** Says what is frozen; empty while nothing is. */
export const freezeText = ({ dispatch_blocked, withdraw_blocked }: BehaviorScore) =>
  [dispatch_blocked && '接单权限已被冻结', withdraw_blocked && '提现权限已被冻结']
    .filter(Boolean)
    .join(' ')
