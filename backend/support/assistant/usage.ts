import type { AiUsageStats, Outcomes } from '@/console/assistant/assistant-types'
import { ASSISTANT_STAFF } from '@/console/shell/rights'
import { DAY, localDate } from '../../core/clock'
import { grouped } from '../../core/lists'
import type { Area } from '../../core/platform'
import { ANY, among, collection, type Row } from '../../core/store'
import { PROVIDERS } from './ai-settings'

/** A call names no user and no conversation, and outlives both. */
interface AiCall extends Row {
  day: string
  city_id?: number
  /** The app that asked. */
  side: string
  scene: string
  provider: string
  tokensIn: number
  tokensOut: number
  latencyMs: number
  outcome: 'success' | 'fallback' | 'error'
  /** The question, where nothing was found for it. */
  missed?: string
}

export const aiCalls = collection<AiCall>('ai_calls', ['day'])

export const aiUsage: Area = {
  name: 'ai-usage',
  routes(api) {
    api.get(
      '/api/v1/admin/ai/stats',
      ASSISTANT_STAFF,
      ({ db, cities, query, now }): AiUsageStats => {
        const length = [1, 30, 90].find((days) => days === Number(query.get('days'))) ?? 7
        const calls = db(aiCalls).list({
          day: among(Array.from({ length }, (_, back) => localDate(now - back * DAY))),
          city_id: cities.where,
          provider: query.get('provider') || ANY,
          side: query.get('scene') || ANY,
        })
        const { tokensIn, tokensOut, estCost } = costOf(calls)
        const latencies = calls.map(({ latencyMs }) => latencyMs).sort((a, b) => a - b)
        return {
          ...outcomesOf(calls),
          inputTokens: tokensIn,
          outputTokens: tokensOut,
          estCost,
          avgLatencyMs: Math.round(sum(calls, (call) => call.latencyMs) / (calls.length || 1)),
          p95LatencyMs: latencies[Math.ceil(0.95 * calls.length) - 1] ?? 0,
          note: '成本按各供应商的参考单价估算，以供应商账单为准。',
          byProvider: groups(calls, 'provider').map(([provider, some]) => ({
            provider,
            calls: some.length,
            ...costOf(some),
          })),
          byScene: groups(calls, 'scene').map(([scene, some]) => ({ scene, ...outcomesOf(some) })),
          topUnanswered: groups(calls, 'missed')
            .slice(0, 10)
            .map(([question, some]) => ({ question, count: some.length })),
        }
      },
    )
  },
}

const sum = (calls: AiCall[], amountOf: (call: AiCall) => number) =>
  calls.reduce((total, call) => total + amountOf(call), 0)

/** The calls in groups, the largest first. */
function groups(calls: AiCall[], field: 'provider' | 'scene' | 'missed') {
  const named = calls.filter((call) => call[field])
  const found = grouped(named, (call): string => call[field]!)
  return [...found].sort((a, b) => b[1].length - a[1].length)
}

function outcomesOf(calls: AiCall[]): Outcomes {
  const count = (outcome: AiCall['outcome']) => sum(calls, (call) => +(call.outcome === outcome))
  return {
    calls: calls.length,
    successCalls: count('success'),
    errorCalls: count('error'),
    fallbackCalls: count('fallback'),
  }
}

const costOf = (calls: AiCall[]) => ({
  tokensIn: sum(calls, (call) => call.tokensIn),
  tokensOut: sum(calls, (call) => call.tokensOut),
  estCost: sum(calls, ({ provider, tokensIn, tokensOut }) => {
    const [rateIn, rateOut] = PROVIDERS.find(({ id }) => id === provider)?.rates ?? [0, 0]
    return (tokensIn * rateIn + tokensOut * rateOut) / 1_000_000
  }),
})
