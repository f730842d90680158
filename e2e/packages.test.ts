import assert from 'node:assert/strict'
import { see } from './gestures'
import { journey } from './journey'
import { orderPackage } from './road/booking'

const DAUGHTER = { role: 'family', phone: '13800000001' } as const

const LISTS = [
  { path: '/family/packages', offer: '查看详情', visits: 1 },
  { path: '/', offer: /^每周安心照护套餐，180分钟，228元/, visits: 1 },
  { path: '/', offer: /^每周安心照护套餐\s*每周一次.*4次\/月/s, visits: 4 },
]

journey(
  'a package of each list brings the visits that it names',
  async ({ open, urls, backend }) => {
    const { levers } = backend
    // Kept from when each package had a number of visits.
    levers.changeRecord({ name: 'service_packages', id: 1, changes: { times: 2 } })
    const family = await open(`${urls.family}/`, DAUGHTER)
    for (const { path, offer, visits } of LISTS) {
      const before = levers.records('service_orders').length
      await family.goto(urls.family + path)
      await family.getByRole('button', { name: offer }).first().click()
      await see(family, visits > 1 ? / · 包月共4次$/ : / · 单次服务$/)
      await orderPackage(family)

      levers.playOrder({ id: levers.records('service_orders').at(-1)!.id, move: 'pay' })
      for (let done = 0; done < levers.records('service_orders').length - before; done++) {
        const { id } = levers.records('service_orders')[before + done]!
        for (const move of ['accept', 'arrive', 'start', 'end', 'complete'] as const) {
          levers.playOrder({ id, move })
        }
      }
      assert.equal(levers.records('service_orders').length, before + visits)
    }
  },
)
