import { parseNumber } from '@/console/kit'
import { safeArray } from '@/core/format/safe'
import type {
  CommissionRules,
  Cycle,
  CycleRule,
  PricingOptions,
  Ratio,
  TierRule,
} from './pricing-types'
import { numberIn, numbersById, Objection, textsById } from './typed-rules'

export type Model = TierRule['model']
type Party = keyof Ratio

/** Percents as they are typed. */
export type Shares = Record<Party, string>

export const PARTY_NAMES = { hq: '总部', franchisee: '城市加盟商', caregiver: '护理员' } as const

export const partiesOf = (model: Model): Party[] =>
  model === 'direct' ? ['hq', 'caregiver'] : ['hq', 'franchisee', 'caregiver']

const DEFAULT_SHARES = {
  franchisee: { hq: '15', franchisee: '20', caregiver: '65' },
  direct: { hq: '35', franchisee: '0', caregiver: '65' },
}

const percentOf = (fraction: unknown) => String(Math.round((Number(fraction) || 0) * 10_000) / 100)

const sharesOf = (ratio: Partial<Ratio>): Shares => ({
  hq: percentOf(ratio.hq),
  franchisee: percentOf(ratio.franchisee),
  caregiver: percentOf(ratio.caregiver),
})

export const formOfRatio = (stored: Ratio | undefined, model: Model) =>
  stored && partiesOf(model).every((party) => Number(stored[party]) >= 0)
    ? sharesOf(stored)
    : DEFAULT_SHARES[model]

const hundredthsOf = (text: string) => Math.round((parseNumber(text) || 0) * 100)

const fractionOf = (text: string) => hundredthsOf(text) / 10_000

/**
 * Refuses shares that do not add up to 100 %. They are added in hundredths: as fractions, 33.4 +
 * 33.3 + 33.3 would miss it.
 */
function checkSum(shares: Shares, model: Model) {
  const texts = partiesOf(model).map((party) => shares[party])
  if (texts.some((text) => hundredthsOf(text) / 100 !== (parseNumber(text) ?? 0))) {
    throw new Objection('比例最多保留两位小数')
  }
  const sum = texts.reduce((total, text) => total + hundredthsOf(text), 0) / 100
  if (sum === 100) return
  const parties = model === 'direct' ? '直营两方' : '三方'
  throw new Objection(`${parties}比例之和必须为 100%（当前 ${sum}%）`, '比例错误')
}

export function ratioBody(shares: Shares, model: Model) {
  const parties = partiesOf(model)
  if (!parties.every((party) => (parseNumber(shares[party]) ?? 0) >= 0)) {
    throw new Objection('比例需为不小于 0 的数字')
  }
  checkSum(shares, model)
  return Object.fromEntries(parties.map((party) => [party, fractionOf(shares[party])]))
}

export const formOfCommission = (stored?: Partial<CommissionRules>) => ({
  byDistrict: textsById(stored?.byDistrict),
  byCategory: textsById(stored?.byCategory),
})

export const commissionBody = (
  { byDistrict, byCategory }: ReturnType<typeof formOfCommission>,
  { districts, categories }: PricingOptions,
): CommissionRules => ({
  byDistrict: numbersById(byDistrict, districts, '抽佣率'),
  byCategory: numbersById(byCategory, categories, '抽佣率'),
})

const freshId = () => `${Date.now()}-${Math.random().toString(36).slice(2, 8)}`

export type TierRow = Pick<TierRule, 'id' | 'model' | 'categoryId' | 'regionId'> &
  Shares & { minAmount: string; maxAmount: string }

export const newTier = (): TierRow => ({
  id: freshId(),
  model: 'franchisee',
  categoryId: null,
  regionId: null,
  minAmount: '',
  maxAmount: '',
  ...DEFAULT_SHARES.franchisee,
})

export const formOfTiers = (stored?: Partial<TierRule>[]) => ({
  rows: safeArray(stored).map(
    (tier): TierRow => ({
      id: tier.id || freshId(),
      model: tier.model === 'direct' ? 'direct' : 'franchisee',
      categoryId: Number(tier.categoryId) || null,
      regionId: Number(tier.regionId) || null,
      minAmount: String(tier.minAmount ?? ''),
      maxAmount: String(tier.maxAmount ?? ''),
      ...sharesOf(tier),
    }),
  ),
})

export const tiersBody = (rows: TierRow[]) =>
  rows.map((row, at): TierRule => {
    const read = (text: string, name: string) => numberIn(text, `第 ${at + 1} 条阶梯的「${name}」`)
    const minAmount = read(row.minAmount, '最低')
    const maxAmount = read(row.maxAmount, '最高')
    for (const party of partiesOf(row.model)) read(row[party], PARTY_NAMES[party])
    checkSum(row, row.model)
    return {
      ...row,
      minAmount,
      maxAmount,
      hq: fractionOf(row.hq),
      franchisee: fractionOf(row.franchisee),
      caregiver: fractionOf(row.caregiver),
    }
  })

/** Says that a rule for one city never holds there, if so: it is meant for the other model. */
export function idleText(
  cityId: number | null,
  model: Model,
  { cities }: Pick<PricingOptions, 'cities'>,
) {
  const { name, isFranchise } = cities.find(({ id }) => id === cityId) ?? {}
  if (isFranchise === undefined || isFranchise === (model === 'franchisee')) return undefined
  return isFranchise
    ? `${name}为加盟城市，「直营两方」规则在那里不会生效`
    : `${name}由总部直营，没有加盟商分账，这条规则在那里不会生效`
}

export const CYCLES: { key: Cycle; label: string }[] = [
  { key: 'T1', label: 'T+1' },
  { key: 'T7', label: 'T+7' },
  { key: 'weekly', label: '周结' },
  { key: 'monthly', label: '月结' },
]

export const scopesOf = (type: CycleRule['scopeType'], options: PricingOptions) =>
  type === 'city' ? options.cities : options.categories

export const firstScope = (scopeType: CycleRule['scopeType'], options: PricingOptions) => ({
  scopeType,
  scopeValue: scopesOf(scopeType, options)[0]?.id ?? 0,
})

export const newCycle = (options: PricingOptions): CycleRule => ({
  id: freshId(),
  ...firstScope('city', options),
  cycle: 'T1',
})

export const formOfCycles = (stored?: Partial<CycleRule>[]) => ({
  rows: safeArray(stored).map(
    (row): CycleRule => ({
      id: row.id || freshId(),
      scopeType: row.scopeType === 'category' ? 'category' : 'city',
      scopeValue: Number(row.scopeValue) || 0,
      cycle: CYCLES.find(({ key }) => key === row.cycle)?.key ?? 'T1',
    }),
  ),
})
