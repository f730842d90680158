import { Inline, Notice, StatTiles } from '@/console/kit'
import { Tag } from '@/core/ui/status-pill'
import { BUSINESS_TYPES, DIRECT_NOTE, globalRateOf } from './city-rates'
import type { CityRatesAnswer, TypeRates } from './pricing-types'

/** The rates that hold for the caller's own city. */
export function OwnCity({ platformRate, regionRates, isFranchise, ...answer }: CityRatesAnswer) {
  const globalRate = globalRateOf(answer)
  const value = platformRate == null ? `${globalRate}%（随全局默认）` : `${platformRate}%`
  const note = '由总部统一配置，城市后台不可修改'
  return (
    <>
      {isFranchise === false ? <Notice tone="warning">{DIRECT_NOTE}</Notice> : null}
      <StatTiles stats={[{ label: '本市平台抽佣率', value, note }]} />
      {regionRates ? <TypeTags rates={regionRates} fallback={platformRate ?? globalRate} /> : null}
    </>
  )
}

/** The rates by business type. One that a city has set for itself stands out. */
export function TypeTags({ rates, fallback }: { rates?: TypeRates | null; fallback: number }) {
  return (
    <Inline>
      {BUSINESS_TYPES.map(([type, label]) => (
        <Tag
          key={type}
          text={`${label} ${rates?.[type] ?? fallback}%`}
          tone={rates?.[type] == null ? 'muted' : 'brand'}
        />
      ))}
    </Inline>
  )
}
