import {
  BUSINESS_NAMES,
  type CityRatesAnswer,
  type PricingConfig,
  type PricingOptions,
  type ShareConfigs,
} from '@/console/finance/pricing/pricing-types'
import { FINANCE_READERS, PRICING_KEEPERS, RULE_KEEPERS } from '@/console/shell/rights'
import { addonTemplates, nightDescription } from '../catalog/addons'
import { catalogCategories } from '../catalog/items'
import { logPriceChanges } from '../catalog/price-log'
import { NUMBER, numberIn } from '../catalog/prices/amounts'
import { type PricingRules, pricingRules, savePricingRules } from '../catalog/pricing-rules'
import { ownOr404, Refusal } from '../core/answer'
import { type Fields, switchField, trimmedText } from '../core/body'
import type { ConfigKeys } from '../core/config-keys'
import { type Granted, HQ } from '../core/guard'
import { cents, yuan } from '../core/money'
import { orgs } from '../core/orgs'
import type { Area } from '../core/platform'
import type { Db } from '../core/store'
import { refuseOutdated, withVersion } from '../core/versions'
import { openedCities, shortName } from '../location/cities'
import { changeRates } from './rate-news'
import {
  commissionFault,
  cyclesFault,
  isRate,
  isRecord,
  ratioFault,
  tiersFault,
} from './share-checks'
import { cityRates, DEFAULT_RULES, globalRate, shareRule } from './share-rules'

const PRICING = '/api/v1/admin/config/pricing'
const RATES = '/api/v1/admin/city-platform-rates'

/** These rules hold for the whole platform, so an inspection of one city does not lock them. */
const KEEPERS = { ...PRICING_KEEPERS, whileInspecting: true } as const

type Reading = Granted & { db: Db }

/** A rule is saved whole: whoever may save it has to see all of it. */
const sees = ({ may, cities }: Reading, cityId: number | undefined) =>
  may(PRICING_KEEPERS) || cities.reaches(cityId)

const rule = (
  key: keyof ShareConfigs,
  faultOf: (value: unknown) => string | undefined,
  shown: (call: Reading) => unknown = ({ db }) => shareRule(db, key),
): ConfigKeys => ({
  [key]: {
    default: DEFAULT_RULES[key],
    shape: { faultOf },
    writers: PRICING_KEEPERS,
    around: changeRates,
    shown: (call) => (call.may(FINANCE_READERS) ? shown(call) : undefined),
  },
})

/** The rules by which new orders are priced and shared. */
export const financeRules: Area = {
  name: 'finance-rules',
  configKeys: {
    ...rule('settlement_ratio', (ratio) => ratioFault(ratio, false)),
    ...rule('settlement_ratio_direct', (ratio) => ratioFault(ratio, true)),
    ...rule('platform_commission_rules', commissionFault, (call) => {
      const { byCategory, byDistrict } = shareRule(call.db, 'platform_commission_rules')
      const seen = Object.entries(byDistrict).filter(([id]) =>
        sees(call, call.db(orgs).find({ areaId: Number(id) })?.cityId),
      )
      return { byCategory, byDistrict: Object.fromEntries(seen) }
    }),
    ...rule('tiered_profit_rules', tiersFault, (call) =>
      shareRule(call.db, 'tiered_profit_rules').filter(
        ({ regionId }) => regionId === null || sees(call, regionId),
      ),
    ),
    ...rule('settlement_cycle_rules', cyclesFault, (call) =>
      shareRule(call.db, 'settlement_cycle_rules').filter(
        ({ scopeType, scopeValue }) => scopeType !== 'city' || sees(call, scopeValue),
      ),
    ),
  },
  routes(api) {
    api.get('/api/v1/admin/pricing-options', FINANCE_READERS, (call) => {
      const { db } = call
      const seen = db(orgs).list({ level: 'city' }, ({ id }) => sees(call, id))
      return {
        categories: db(catalogCategories)
          .list()
          .map(({ id, name }) => ({ id, name })),
        // The list holds franchises alone: nobody else pays a commission.
        districts: seen
          .filter(({ isFranchise }) => isFranchise)
          .flatMap((city) =>
            db(orgs)
              .list({ cityId: city.id, level: 'area' })
              .map(({ areaId, name }) => ({
                id: areaId!,
                name: `${shortName(city.name)}·${name}`,
              })),
          ),
        cities: seen.map(({ id, name, isFranchise }) => ({
          id,
          name: shortName(name),
          isFranchise: isFranchise === true,
        })),
      } satisfies PricingOptions
    })

    api.get(PRICING, FINANCE_READERS, ({ db }) => withVersion(pricingOf(db)))

    api.put(PRICING, { ...KEEPERS, action: '修改动态定价规则' }, (call) => {
      const { db, body } = call
      refuseOutdated(call.request, pricingOf(db))
      const night = isRecord(body.nightSurcharge) ? body.nightSurcharge : {}
      const rules = sentRules(body, night)
      savePricingRules(db, rules)
      const addons = {
        night: {
          value: amountOf(night.amount, '夜间加价金额'),
          enabled: switchField(body.nightEnabled, '夜间加价需为开或关'),
          description: nightDescription(rules.nightWindow),
        },
        holiday: {
          value: amountOf(body.holidaySurcharge, '节假日加价金额'),
          enabled: switchField(body.holidayEnabled, '节假日加价需为开或关'),
        },
      }
      for (const [code, changes] of Object.entries(addons)) {
        const before = ownOr404(db(addonTemplates).find({ code }), () => true)
        const after = db(addonTemplates).update(before.id, changes)
        logPriceChanges(call, { target: after, before, after, fields: ['value', 'enabled'] })
      }
      return { ok: true }
    })

    api.get(RATES, FINANCE_READERS, ({ db, may, cities }): CityRatesAnswer => {
      const rows = db(orgs)
        .list({ level: 'city' }, ({ id }) => cities.reaches(id))
        .map(({ id, name, isFranchise }) => ({
          region_id: id,
          region_name: shortName(name),
          city: name,
          is_franchise: isFranchise === true,
          is_enable: db(openedCities).get(id) !== undefined,
          ...withVersion(ratesOf(db, id)),
        }))
      if (may(HQ)) return { globalRate: globalRate(db), cities: rows }
      const { platform_rate = null, region_rates = null, is_franchise } = rows[0] ?? {}
      return {
        globalRate: globalRate(db),
        platformRate: platform_rate,
        regionRates: region_rates,
        isFranchise: is_franchise,
      }
    })

    api.put(`${RATES}/:id`, { ...RULE_KEEPERS, action: '设置城市抽佣率' }, (call) => {
      const { db, params, body, cities, logAs } = call
      const { id, name } = ownOr404(
        db(orgs).get(Number(params.id)),
        (org) => org.level === 'city' && cities.reaches(org.id),
      )
      refuseOutdated(call.request, ratesOf(db, id))
      const { rate } = body
      const byType = body.regionRates ?? {}
      if (
        !isRecord(byType) ||
        !Object.keys(byType).every((type) => Object.hasOwn(BUSINESS_NAMES, type))
      ) {
        throw new Refusal(400, 'BAD_VALUE', '没有这个业务区域')
      }
      const sent = [...Object.values(byType), ...(rate == null ? [] : [rate])]
      if (sent.length === 0 && rate !== null) {
        throw new Refusal(400, 'BAD_VALUE', '请至少填写整体抽佣率或任一业务区域抽佣率')
      }
      if (!sent.every((rate) => isRate(rate) && Number.isInteger(Number(rate) * 2))) {
        throw new Refusal(400, 'BAD_VALUE', '抽佣率需在 0-30% 之间，步进 0.5%')
      }
      // Null lets the city follow the global rate again. Without one it keeps its own.
      const platform_rate =
        rate === undefined ? db(cityRates).get(id)?.platform_rate : ((rate as number) ?? undefined)
      changeRates(call, () => db(cityRates).put({ id, platform_rate, region_rates: byType }))
      logAs(`${name} ${JSON.stringify({ rate: platform_rate, ...byType })}`)
      return { ok: true }
    })
  },
}

function pricingOf(db: Db): PricingConfig {
  const { nightWindow, ...rules } = pricingRules(db)
  const [night, holiday] = ['night', 'holiday'].map((code) => db(addonTemplates).find({ code }))
  return {
    ...rules,
    nightSurcharge: { ...nightWindow, amount: night?.value ?? 0 },
    nightEnabled: night?.enabled ?? false,
    holidaySurcharge: holiday?.value ?? 0,
    holidayEnabled: holiday?.enabled ?? false,
  }
}

function ratesOf(db: Db, cityId: number) {
  const { platform_rate = null, region_rates = {} } = db(cityRates).get(cityId) ?? {}
  return { platform_rate, region_rates }
}

const MINUTES = {
  fits: (minutes: number) => Number.isInteger(minutes) && minutes >= 1 && minutes <= 1440,
  text: ' 1~1440 的整数',
}

function numberOf(sent: unknown, label: string, range = NUMBER) {
  const number = numberIn(sent, label, range)
  if (number === null) throw new Refusal(400, 'BAD_VALUE', `请填写${label}`)
  return number
}

const amountOf = (sent: unknown, label: string) => yuan(cents(numberOf(sent, label)))

function sentRules(body: Fields, night: Fields): PricingRules {
  const start = trimmedText(night.start)
  const end = trimmedText(night.end)
  if (![start, end].every((time) => /^([01]\d|2[0-3]):[0-5]\d$/.test(time))) {
    throw new Refusal(400, 'BAD_VALUE', '夜间加价时段需为 HH:mm 格式，如 22:00')
  }
  if (start === end) throw new Refusal(400, 'BAD_VALUE', '夜间加价时段的起止时间不能相同')
  const caps = isRecord(body.materialFeeCapByCategory) ? body.materialFeeCapByCategory : {}
  return {
    nightWindow: { start, end },
    overTimeEnabled: switchField(body.overTimeEnabled, '超时计费需为开或关'),
    overTimeFirstMinutes: numberOf(body.overTimeFirstMinutes, '起步时长', MINUTES),
    overTimeFirstPrice: amountOf(body.overTimeFirstPrice, '起步价'),
    overTimeStepMinutes: numberOf(body.overTimeStepMinutes, '阶梯时长', MINUTES),
    overTimeStepPrice: amountOf(body.overTimeStepPrice, '阶梯单价'),
    overTimeMultiplier: numberOf(body.overTimeMultiplier, '超时倍率'),
    overTimeThresholdMinutes: numberOf(body.overTimeThresholdMinutes, '超时门槛', MINUTES),
    materialCapEnabled: switchField(body.materialCapEnabled, '耗材费上限需为开或关'),
    materialFeeCap: amountOf(body.materialFeeCap, '全局耗材费上限'),
    materialFeeCapByCategory: Object.fromEntries(
      Object.entries(caps).map(([id, cap]) => [id, amountOf(cap, '分类耗材费上限')]),
    ),
  }
}
