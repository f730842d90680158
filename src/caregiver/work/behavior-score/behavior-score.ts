import { queryOptions } from '@tanstack/react-query'
import { answered, api } from '@/core/api/api'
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

export const behaviorScore = () =>
  queryOptions({
    queryKey: ['behavior-score'],
    queryFn: async () => answered(await api<BehaviorScore>('/api/v1/caregiver/behavior-score')),
  })

/** The ground is the level's colour, thinned; its text is a darker shade, to be readable on it. */
const SCORE_LEVELS = {
  S: {
    text: 'S级',
    bg: '#05966920',
    color: '#047857',
    description: '优先派单、高价专属单、提现额度+50%',
  },
  A: { text: 'A级', bg: '#0EA5E920', color: '#0369A1', description: '正常派单、全范围接单' },
  B: {
    text: 'B级',
    bg: '#F59E0B20',
    color: '#92400E',
    description: '派单量削减50%、仅10公里内、提现限额',
  },
  C: {
    text: 'C级',
    bg: '#F9731620',
    color: '#9A3412',
    description: '派单量削减70%、仅15公里内、强制培训',
  },
  D: { text: 'D级', bg: '#DC262620', color: '#B91C1C', description: '已冻结接单与提现权限' },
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

/** Empty while nothing is frozen. */
export const freezeText = ({ dispatch_blocked, withdraw_blocked }: BehaviorScore) =>
  [dispatch_blocked && '接单权限已被冻结', withdraw_blocked && '提现权限已被冻结']
    .filter(Boolean)
    .join(' ')
