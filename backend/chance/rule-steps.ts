import { type Actor, CITIES, caregivers, type Json, PEOPLE, type Step, type World } from './world'

/** Of what a family books, in the city's own list. */
const servicesOf = async ({ ask, dice }: Actor): Promise<Json[]> => {
  const cityId = dice.one(CITIES)
  const { services } = await ask('GET', `admin/catalog/city-pricing?cityId=${cityId}`)
  return services
    .filter(({ authorized, status }: Json) => authorized && status === 'on')
    .map((service: Json) => ({ ...service, cityId }))
}

const packagesOf = async ({ ask }: Actor): Promise<Json[]> =>
  (await ask('GET', 'admin/catalog/all')).packages

const WEEK = [0, 1, 2, 3, 4, 5, 6].map((weekday) => ({
  weekday,
  startTime: '06:00',
  endTime: '22:00',
}))

const CLERKS = ['chengdu-finance', 'chongqing-finance', 'chengdu-cs', 'hq-ops', 'hq-finance']
const CODES = ['finance.settle', 'finance.balance_adjust', 'order.view', 'cs.chat', 'catalog.price']

/** What each visit ahead costs its family, and brings to whoever has it. */
async function agreedIn({ as, hq }: World) {
  const { list } = await hq('GET', 'admin/orders?pageSize=200&status=ahead')
  const costs = list.map(({ id, total_amount }: Json) => [`price of ${id}`, total_amount])
  const pays = PEOPLE.caregiver.map(async (login) => {
    const hers = await as(login)('GET', 'caregiver/orders?pageSize=100').catch(() => ({ list: [] }))
    return hers.list.map(({ id, estimatedIncome }: Json) => [`pay for ${id}`, estimatedIncome])
  })
  return new Map<string, number>([...costs, ...(await Promise.all(pays)).flat()])
}

/** What was agreed before stays as it is. */
const forDaysToCome = ({ take, ...step }: Step): Step => ({
  ...step,
  async take(actor, thing) {
    const before = await agreedIn(actor.world)
    await take(actor, thing)
    for (const [what, amount] of await agreedIn(actor.world)) {
      const was = before.get(what) ?? amount
      if (was !== amount) throw new Error(`The ${what} was ${was}, and is ${amount}`)
    }
  },
})

/** What staff and caregivers settle. */
const SETTLED: Record<string, Step> = {
  'takes a service off sale in a city, or sells it again': {
    who: 'staff',
    to: servicesOf,
    take: ({ ask }, { id, cityId, city_enabled }) =>
      ask('PUT', `admin/catalog/items/${id}/city-pricing`, {
        cityId,
        cityEnabled: city_enabled === false,
      }),
  },
  'prices a service for a city': {
    who: 'staff',
    to: servicesOf,
    take: ({ ask, dice }, { id, cityId, price }) =>
      ask('PUT', `admin/catalog/items/${id}/city-pricing`, {
        cityId,
        price: Math.ceil(price * dice.between(60, 140)) / 100,
      }),
  },
  'takes a package off sale, or sells it again': {
    who: 'staff',
    often: 0.5,
    to: packagesOf,
    take: ({ ask }, { id, status }) =>
      ask('PUT', `admin/catalog/packages/${id}`, { status: status === 'on' ? 'off' : 'on' }),
  },
  'sets what a city pays to headquarters': {
    who: 'staff',
    take: ({ ask, dice }) =>
      ask('PUT', `admin/city-platform-rates/${dice.one(CITIES)}`, {
        rate: dice.one([null, 0, 8, 12.5, 30]),
      }),
  },
  'takes some days of the week off, or none': {
    who: 'caregiver',
    take: ({ ask, dice }) =>
      ask('PUT', 'caregiver/schedule', { slots: WEEK.filter(() => dice.isIn(80)) }),
  },
  'stops a caregiver’s orders, or lets her take them again': {
    who: 'staff',
    to: caregivers,
    take: ({ ask }, { id, dispatch_blocked }) =>
      ask('POST', `admin/caregivers/${id}/restrict`, {
        restricted: !dispatch_blocked,
        reason: '投诉核实中',
      }),
  },
  'scores a caregiver': {
    who: 'staff',
    to: caregivers,
    take: ({ ask, dice }, { id }) =>
      ask('POST', `admin/caregivers/${id}/adjust-score`, {
        delta: dice.one([-20, -5, 5, 20]),
        reason: '季度考核',
      }),
  },
  'takes a right from a colleague, or gives it back': {
    who: 'staff',
    async take({ ask, dice }) {
      const accounts = async (): Promise<Json[]> => ask('GET', 'admin/accounts')
      const before = await accounts()
      const username = dice.one(CLERKS)
      const { id, permissionCodes } = before.find((one) => one.username === username)
      const code = dice.one(CODES)
      const wanted = !permissionCodes[code]
      await ask('PUT', `admin/accounts/${id}/permissions`, { permissions: { [code]: wanted } })
      for (const after of await accounts()) {
        const rights = before.find((one) => one.id === after.id).permissionCodes
        const expected = after.id === id ? { ...rights, [code]: wanted } : rights
        const differs = CODES.find((one) => !after.permissionCodes[one] !== !expected[one])
        if (differs) throw new Error(`${after.username}, ${differs} after ${code} of ${username}`)
      }
    },
  },
}

export const RULE_STEPS = Object.fromEntries(
  Object.entries(SETTLED).map(([name, step]) => [name, forDaysToCome(step)]),
)
