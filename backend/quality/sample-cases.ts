import { certificates } from '../caregiver/qualify/certificates'
import { SPECIMEN } from '../caregiver/qualify/sample-papers'
import { caregiverWith } from '../caregiver/record'
import { accounts } from '../core/auth'
import { DAY, HOUR, localDate, localTime, MINUTE } from '../core/clock'
import type { Scene } from '../core/levers'
import { arriveAtOrder, endService } from '../orders/caregiver-moves'
import { orderComplaints, playComplaint } from '../orders/complaints'
import { ACCEPTED, addBusyDays, playStory } from '../orders/desk/busy-days'
import { placeOfOrder, serviceOrders, visitTime } from '../orders/order-record'
import { playOrder } from '../orders/play-order'
import { addTrackPoint } from '../orders/track'
import { soundPath } from '../speech/speech'

/** Of the busy days, in 成都 and in 重庆. */
const PEOPLE = [
  { family: '13700001002', caregiver: '13800000121' },
  { family: '13700002003', caregiver: '13800000131' },
]

const WAITING = {
  type: 'late_early',
  content: '约的一个小时，护理员不到二十分钟就走了，老人说饭还没吃完。',
} as const

const ANSWERED = {
  type: 'service_attitude',
  content: '护理员服务时一直在打电话，老人叫了几次都没有回应。',
  images: ['/sample/service.webp'],
  handledByName: '严正',
  acceptedRemark: '已致电家属了解情况，正在核对服务录音。',
} satisfies Partial<Parameters<typeof playComplaint>[1]>

/** Visits that went wrong in both cities, their complaints, and certificates that wait. Once only. */
export function addQualityCases(scene: Scene) {
  const { db, now } = scene
  addBusyDays(scene)
  const { id: accountId } = db(accounts).find({ role: 'family', phone: PEOPLE[0]!.family })!
  if (db(orderComplaints).find({ accountId })) return

  for (const [city, people] of PEOPLE.entries()) {
    const contactPhone = people.family
    const ago = (hours: number) => localTime(now - hours * HOUR)
    const hasty = visit(scene, people, -75, 'hasty')
    playComplaint(scene, { ...WAITING, order_id: hasty, contactPhone, createdAt: ago(52) })
    playComplaint(scene, {
      ...ANSWERED,
      order_id: visit(scene, people, -50, 'astray'),
      contactPhone,
      status: 'accepted',
      createdAt: ago(26),
      acceptedAt: ago(23),
      ...(city === 1 && {
        status: 'resolved',
        resultType: 'compensation',
        resolvedAt: ago(2),
        resolvedRemark: '情况属实，已向家属致歉并补做一次服务。',
      }),
    })
    db(certificates).insert({
      accountId: caregiverWith(db, people.caregiver).id,
      certType: '上岗证',
      certNo: `SG2025${city + 1}018`,
      photoKey: SPECIMEN,
      status: 'pending',
      validUntil: localDate(now + 700 * DAY),
      createdAt: ago(3 + city),
    })
  }
}

/** A hasty one is checked in by hand, short and not recorded; one astray lacks its positions. */
function visit(scene: Scene, people: (typeof PEOPLE)[0], hours: number, how: 'hasty' | 'astray') {
  const { db } = scene
  const family = db(accounts).find({ role: 'family', phone: people.family })!
  playStory(scene, [hours, ACCEPTED], { ...people, family }, ['居家助餐'])
  const booked = db(serviceOrders).last()!
  const { id } = booked
  const place = placeOfOrder(booked)!
  const caregiver = caregiverWith(db, people.caregiver)
  const at = (minutes: number) => ({ db, now: visitTime(booked) + minutes * MINUTE })
  const step = (minutes: number) => ({
    ...at(minutes),
    caregiver,
    order: db(serviceOrders).get(id)!,
  })

  arriveAtOrder(step(-2), how === 'hasty' ? 'manual' : { ...place, lat: place.lat + 0.005 })
  playOrder(at(0), { id, move: 'start', caregiver: people.caregiver })
  const beats = how === 'hasty' ? [4, 9] : [2, 6, 10, 38, 42]
  for (const minutes of beats) addTrackPoint(db, id, place, at(minutes).now)
  const end = beats.at(-1)! + 3
  endService(step(end), place, how === 'hasty' ? undefined : soundPath(60))
  playOrder(at(end + 2), { id, move: 'complete', caregiver: people.caregiver })
  return id
}
