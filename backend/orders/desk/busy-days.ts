import { takeOnSample } from '../../caregiver/care-workers'
import { catalogItems } from '../../catalog/items'
import { type Account, accounts } from '../../core/auth'
import { HOUR, localDate, localTime, MINUTE } from '../../core/clock'
import type { Scene } from '../../core/levers'
import type { Db } from '../../core/store'
import { serviceAddresses } from '../../family/addresses'
import { elders } from '../../family/elders'
import { sampleAddresses } from '../../family/sample-addresses'
import { sampleElders } from '../../family/sample-elders'
import { fileRefund, payBack } from '../../payments/refunds'
import { openCancelRequest } from '../cancel-request-record'
import { askToCancel, decideCancelRequest } from '../cancel-requests'
import { careOrder } from '../care-order'
import { moveOrder, placeOrder } from '../order-moves'
import { serviceOrders } from '../order-record'
import { type Played, playOrder } from '../play-order'
import { addSampleReviews } from './sample-reviews'

/** In the order of `sampleAddresses`: 成都, then 重庆. */
const CITIES = [
  {
    caregivers: [
      { phone: '13800000121', name: '周玉芳', lat: 30.6012, lng: 104.1198 },
      { phone: '13800000122', name: '杨建华', lat: 30.6921, lng: 104.1102 },
    ],
    elders: ['吴桂英', '郑国强', '孙秀珍', '马长福', '胡玉兰'],
  },
  {
    caregivers: [
      { phone: '13800000131', name: '谭小琴', lat: 29.5752, lng: 106.5325 },
      { phone: '13800000132', name: '冉光明', lat: 29.5567, lng: 106.5686 },
    ],
    elders: ['蒋碧华', '廖世昌', '熊德秀', '邓永年', '曾素华'],
  },
]

export const ITEMS = [
  ['居家助餐'],
  ['翻身叩背', '床上擦浴'],
  ['外出就医陪同'],
  ['日常居室清洁'],
  ['衣物清洗', '修剪指甲'],
  ['足部护理'],
  ['日间居家陪护'],
]

type Ending = 'callOff' | 'askToCancel' | 'grantCancel' | 'denyCancel' | 'askForRefund'

export const ACCEPTED = ['pay', 'accept'] as const
const BEGUN = [...ACCEPTED, 'arrive', 'start'] as const
export const DONE = [...BEGUN, 'end', 'complete'] as const

/** The hours from now to the visit, and how far the order has come. The oldest first. */
const STORIES: [hours: number, moves: readonly Played['move'][], ending?: Ending][] = [
  ...[-96, -92, -73, -70, -68, -49, -46].map((hours): [number, typeof DONE] => [hours, DONE]),
  [-44, ACCEPTED, 'grantCancel'],
  [-26, [], 'callOff'],
  [-25, DONE],
  [-22, DONE],
  [-21, BEGUN, 'askForRefund'],
  [-5, BEGUN],
  [-2, ['pay']],
  [-1, BEGUN],
  [0, [...ACCEPTED, 'arrive']],
  [23, ACCEPTED],
  [25, ACCEPTED, 'askToCancel'],
  [27, ACCEPTED, 'denyCancel'],
  [47, [...ACCEPTED, 'giveBack']],
  [49, ['pay', 'assign']],
  [72, ['pay']],
  [74, []],
]

/** How long each of these moves comes after the order was placed, in minutes. */
const SINCE_PLACED = { pay: 2, assign: 4, accept: 6, giveBack: 15 }
/** How long each of these moves comes after the time of the visit, in minutes. */
const SINCE_VISIT = { arrive: -6, start: 0, end: 62, complete: 65 }

/**
 * Adds some days' work in both cities, by families and caregivers of its own: more than a page of
 * orders each. It is no seed, so that only who looks at the consoles waits for it. Once only.
 */
export function addBusyDays({ db, now }: Scene) {
  if (db(accounts).find({ phone: CITIES[0]!.caregivers[0]!.phone })) return
  const cities = CITIES.map(({ caregivers, elders }, city) => {
    for (const caregiver of caregivers) takeOnSample(db, caregiver)
    return { caregivers, families: elders.map((name, at) => addFamily(db, city, at, name)) }
  })
  for (const [at, story] of STORIES.entries()) {
    for (const [city, { caregivers, families }] of cities.entries()) {
      const people = { family: families[at % 5]!, caregiver: caregivers[at % 2]!.phone }
      playStory({ db, now }, story, people, ITEMS[(at + city * 3) % ITEMS.length]!)
    }
  }
  for (const [city, { families }] of cities.entries()) addSampleReviews(db, families, city)
}

export function addFamily(
  db: Db,
  city: number,
  at: number,
  name: string,
  phone = `1370000${city + 1}00${at + 1}`,
) {
  const nickname = `${name.charAt(0)}${at % 2 ? '女士' : '先生'}`
  const family = db(accounts).insert({ role: 'family', phone, profile: { nickname } })
  const home = sampleAddresses[city]!
  const detail = `${['锦华苑', '建新东苑'][city]}${at + 4}栋${at + 2}0${(at % 3) + 1}`
  const theirs = { accountId: family.id }
  db(serviceAddresses).insert({
    ...home,
    ...theirs,
    detail,
    contact_name: name,
    contact_phone: phone,
  })
  const elder = { name, age: 74 + at * 3, gender: at % 2 ? '男' : '女', address: detail }
  const unknown = { id_card_no: null, emergency_contact: null }
  db(elders).insert({ ...sampleElders[at % 2]!, ...theirs, ...elder, ...unknown })
  return family
}

export function playStory(
  { db, now }: Scene,
  [hours, moves, ending]: (typeof STORIES)[number],
  { family, caregiver }: { family: Account; caregiver: string },
  names: string[],
) {
  // The visits of other days are counted from noon, or they would lie at night whenever now does.
  const from = Math.abs(hours) < 20 ? now : Date.parse(`${localDate(now)}T12:00:00+08:00`)
  const visitAt = Math.floor(from / HOUR + hours) * HOUR
  const placedAt = Math.min(visitAt - 20 * HOUR, now - (100 - hours) * MINUTE)
  const items = names.map((name) => db(catalogItems).find({ name })!)
  const elder = db(elders).find({ accountId: family.id })!
  const body = {
    itemIds: items.map(({ id }) => id),
    elderIds: [elder.id],
    addressId: db(serviceAddresses).find({ accountId: family.id })!.id,
    scheduledDate: localDate(visitAt),
    scheduledTime: localTime(visitAt).slice(11, 16),
    agreedAgreement: true,
    elderCondition: elder.medical_history,
  }
  const call = { db, now: placedAt, caller: family, body }
  const { id } = placeOrder(call, () => careOrder(call))

  let at = placedAt
  for (const move of moves) {
    at =
      move in SINCE_PLACED
        ? placedAt + SINCE_PLACED[move as keyof typeof SINCE_PLACED] * MINUTE
        : visitAt + SINCE_VISIT[move as keyof typeof SINCE_VISIT] * MINUTE
    playOrder({ db, now: at }, { id, move, caregiver })
  }

  const order = db(serviceOrders).get(id)!
  const then = { now: at + 20 * MINUTE, reason: '老人临时住院，近期不需要上门服务了' }
  if (ending === 'callOff') {
    moveOrder(db, order, ending, { now: then.now, changes: { cancel_reason: then.reason } })
    payBack(db, order, then)
  } else if (ending && ending !== 'askForRefund') {
    const wish = { reason: 'elder_ill', remark: then.reason, contact_phone: '' } as const
    askToCancel(db, order, wish, then.now)
    if (ending === 'askToCancel') return
    decideCancelRequest(db, {
      id: openCancelRequest(db, id)!.id,
      approve: ending === 'grantCancel',
      rejectReason: '已与家属电话确认，老人已出院，按原时间上门',
      handler: '何静',
      now: then.now + 10 * MINUTE,
    })
  } else if (ending) {
    moveOrder(db, order, ending, { now: then.now, by: family.id })
    fileRefund(db, order, { ...then, reason: '老人身体不适，服务提前中止' })
  }
}
