import { catalogItems } from '../catalog/items'
import { ownOr404 } from '../core/answer'
import { accounts } from '../core/auth'
import { DAY, localDate, MINUTE } from '../core/clock'
import type { Area } from '../core/platform'
import { serviceAddresses } from '../family/addresses'
import { elders } from '../family/elders'
import { sampleAddresses } from '../family/sample-addresses'
import { sampleElders } from '../family/sample-elders'
import { careOrder } from '../orders/care-order'
import { placeOrder } from '../orders/order-moves'
import { playOrder } from '../orders/play-order'

/** Other families in 锦江区 who wait for a caregiver. The last address is on no map. */
const SAMPLES = [
  {
    phone: '13800000011',
    elder: { name: '张素芬', gender: '女', age: 84, id_card_no: '510104194205061820' },
    health: { medical_history: '阿尔茨海默病（轻度）', care_taboos: '不要催促，说话放慢' },
    address: { detail: '书院东街12号2栋302', lat: 30.6588, lng: 104.0869 },
    booking: { items: ['翻身叩背', '床上擦浴'], days: 1, time: '14:00', mode: 'auto' },
  },
  {
    phone: '13800000012',
    elder: { name: '刘德明', gender: '男', age: 81, id_card_no: '510104194508233317' },
    health: { medical_history: '冠心病、腰椎间盘突出', diet_notes: '低盐低脂' },
    address: { detail: '莲桂南路9号院5单元102', lat: 30.6392, lng: 104.0978 },
    booking: { items: ['外出就医陪同'], days: 3, time: '08:00', mode: 'appointment' },
  },
  {
    phone: '13800000013',
    elder: { name: '何淑珍', gender: '女', age: 76, id_card_no: '510104195001174528' },
    health: { medical_history: '膝关节置换术后' },
    address: { detail: '青石桥老邮电宿舍后院平房', lat: null, lng: null },
    booking: { items: ['居家助餐'], days: 2, time: '11:00', mode: 'pick' },
  },
]

export const openOrders: Area = {
  name: 'sample-open-orders',
  seedsAfter: ['orders', 'deletion'],
  seed(db, { now }) {
    for (const { phone, elder, health, address, booking } of SAMPLES) {
      if (db(accounts).find({ role: 'family', phone })) continue
      const caller = db(accounts).insert({ role: 'family', phone, profile: {} })
      const accountId = caller.id
      const contact = { contact_name: elder.name, contact_phone: phone }
      const home = db(serviceAddresses).insert({
        ...sampleAddresses[0]!,
        ...address,
        ...contact,
        accountId,
      })
      const served = db(elders).insert({
        ...sampleElders[1]!,
        ...elder,
        ...health,
        address: address.detail,
        accountId,
        medications: '',
        allergy_history: '',
      })
      const items = booking.items.map((name) => ownOr404(db(catalogItems).find({ name }), Boolean))
      const body = {
        itemIds: items.map(({ id }) => id),
        elderIds: [served.id],
        addressId: home.id,
        scheduledDate: localDate(now + booking.days * DAY),
        scheduledTime: booking.time,
        orderMode: booking.mode,
        agreedAgreement: true,
        elderCondition: health.medical_history,
        tools: items.flatMap(({ tools = [] }) => tools.map((name) => ({ name }))),
      }
      const call = { db, now: now - 20 * MINUTE, caller, body }
      const { id } = placeOrder(call, () => careOrder(call))
      playOrder({ db, now }, { id, move: 'pay' })
    }
  },
}
