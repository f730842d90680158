import { BUSINESS_NAMES, type RatedBusiness } from '@/console/finance/pricing/pricing-types'
import { leaveInInbox } from '../console/inbox'
import type { Scene } from '../core/levers'
import { orgs } from '../core/orgs'
import type { Db } from '../core/store'
import { cityRates, globalRate } from './share-rules'

const OVERALL = '整体'

/** The rates that hold for a city, in percent, by their names. */
function ratesIn(db: Db, cityId: number): Record<string, number> {
  const { platform_rate = globalRate(db), region_rates = {} } = db(cityRates).get(cityId) ?? {}
  const byType = Object.entries(BUSINESS_NAMES).map(([type, name]) => [
    name,
    region_rates[type as RatedBusiness] ?? platform_rate,
  ])
  return { [OVERALL]: platform_rate, ...Object.fromEntries(byType) }
}

/** Makes a change of the rules, and tells each franchisee what has become of its rates. */
export function changeRates(scene: Scene, change: () => void) {
  const { db } = scene
  const franchises = db(orgs).list({ level: 'city', isFranchise: true })
  const before = franchises.map(({ id }) => ratesIn(db, id))
  change()
  for (const [at, { id: city_id }] of franchises.entries()) {
    const changes = Object.entries(ratesIn(db, city_id)).map(([name, rate]) => {
      const old = before[at]![name]
      return { name, text: old === rate ? '' : `${old}% → ${rate}%` }
    })
    // Most types follow the overall rate, and need no word of their own.
    const news = changes.filter(
      ({ name, text }) => text && (name === OVERALL || text !== changes[0]!.text),
    )
    if (news.length === 0) continue
    leaveInInbox(scene, {
      kind: 'notice',
      boardKey: 'order',
      about: 'rate',
      city_id,
      title: '平台抽佣率已调整',
      summary: `${news.map(({ name, text }) => `${name} ${text}`).join('，')}，对之后的新订单生效`,
    })
  }
}
