import type { Actor, Json, Step } from './world'

const CITIES = [1, 2]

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

const caregivers = async ({ ask }: Actor): Promise<Json[]> =>
  (await ask('GET', 'admin/caregivers?pageSize=50')).rows.filter(
    ({ status }: Json) => status === 'approved',
  )

const WEEK = [0, 1, 2, 3, 4, 5, 6].map((weekday) => ({
  weekday,
  startTime: '06:00',
  endTime: '22:00',
}))

const CLERKS = ['chengdu-finance', 'chongqing-finance', 'chengdu-cs', 'hq-ops', 'hq-finance']
const CODES = ['finance.settle', 'finance.balance_adjust', 'order.view', 'cs.chat', 'catalog.price']

/** What staff and caregivers settle for the days to come. What was agreed before stays as it is. */
export const RULE_STEPS: Record<string, Step> = {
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
