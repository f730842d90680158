import { accounts } from '../core/auth'
import { DAY, HOUR } from '../core/clock'
import type { Scene } from '../core/levers'
import { serviceAddresses } from '../family/addresses'
import { sampleAddresses } from '../family/sample-addresses'
import { checkCharacter } from '../identity/id-number'
import { realNames } from '../identity/real-names'
import { cityOf, type Place, pathOf, places } from '../location/geography'
import { loginPlaces } from '../location/reports'

/** Real name and nickname. In turn they live in 成都, 成都 and 重庆. */
const PEOPLE = `
  沈嘉宁:宁宁 杜明轩:老杜 冉小艺:Yi 谢雨桐:桐桐妈 韩志远:远山 向秋萍:秋天 曹若琳:Lynn 邓海波:海波
  彭思齐:思齐 袁静怡:静怡 潘国强:强哥 傅晓燕:燕子 蒲文静:小蒲 廖俊杰:阿杰 秦丽娟:娟子 贺子涵:涵涵
  龚建华:老龚 谭雪梅:雪梅 熊佳慧:小熊 岳振东:东哥 黎春花:春花 毛一鸣:一鸣 白露:露露 康宁远:康康`
  .trim()
  .split(/\s+/)
  .map((names) => names.split(':'))

const WEBKIT = 'AppleWebKit/537.36 Version/4.0 Chrome/120.0 Mobile'
const DEVICES = [
  `Mozilla/5.0 (Linux; Android 13; SM-S9180 Build/TP1A.220624.014; wv) ${WEBKIT}`,
  'Mozilla/5.0 (iPhone; CPU iPhone OS 17_4 like Mac OS X) Mobile/15E148 MicroMessenger/8.0.47',
  `Mozilla/5.0 (Linux; Android 12; NOH-AN00 Build/HUAWEI; wv) ${WEBKIT}`,
  'Mozilla/5.0 (iPhone; CPU iPhone OS 16_6 like Mac OS X) Version/16.6 Mobile/15E148 Safari/604.1',
]

const WITH_CARD = 0
const BANNED = 3
const UNASSIGNED = 4
/** The platform does not work there. */
const MIANYANG = '510703'

const phoneOf = (at: number) => `136000029${String(at + 1).padStart(2, '0')}`

/** From the ranges that are kept for examples. */
const ipOf = (at: number) =>
  at % 4 === 0 ? `2001:db8:3c10:1a2b:0:0:0:${at + 1}` : `203.0.113.${20 + at}`

/** Families that have registered over the last two months, with their logins. Once only. */
export function addFamilies({ db, now }: Scene) {
  if (db(accounts).find({ phone: phoneOf(0) })) return
  const earlier = db(accounts).list({ role: 'family' }, ({ createdAt }) => !createdAt)
  for (const { id } of earlier) db(accounts).update(id, { createdAt: now - (70 + id) * DAY })

  for (const [at, [realName = '', nickname]] of PEOPLE.entries()) {
    const home = sampleAddresses[at % 3 === 2 ? 1 : 0]!
    const district = at === UNASSIGNED ? MIANYANG : home.region_code
    const around = places.filter((place) => place.district === district)
    const place = around[at % around.length]!
    const createdAt = now - (at * 60 + 30) * HOUR
    const lastLogin = { at: now - (at * 7 + 1) * HOUR, ip: ipOf(at) }
    const { id: accountId } = db(accounts).insert({
      role: 'family',
      phone: phoneOf(at),
      createdAt,
      registerIp: `198.51.100.${40 + at}`,
      lastLogin,
      ...(at === BANNED && { ban: { until: now + 29 * DAY, reason: '多次恶意下单后取消' } }),
      profile: { nickname, realName, idVerified: at === WITH_CARD },
    })
    const texts = { ...textsOf(place), userAgent: DEVICES[at % DEVICES.length]! }
    const seen = { accountId, lat: place.lat, lng: place.lng, accuracy: 12 + (at % 5) * 30, texts }
    db(loginPlaces).insert({ ...seen, scene: 'register', at: createdAt })
    db(loginPlaces).insert({ ...seen, scene: 'login', ...lastLogin })
    // The others belong to their city by their login alone.
    if (at % 2 === 0 && at !== UNASSIGNED) {
      const detail = `${home.detail.match(/^\D+/)}${at + 2}栋${(at % 6) + 1}02`
      const contact = { contact_name: realName, contact_phone: phoneOf(at) }
      db(serviceAddresses).insert({ ...home, ...contact, accountId, detail })
    }
    if (at === WITH_CARD) db(realNames).put({ id: accountId, name: realName, ...CARD })
  }
}

const DIGITS = '51019919870615004'
const CARD = {
  idCardNo: DIGITS + checkCharacter(DIGITS),
  card: {
    nationality: '汉',
    address: '四川省成都市锦江区红星路三段26号2栋102',
    authority: '成都市公安局锦江分局',
    validPeriod: '2018.07.02-2038.07.02',
  },
}

const textsOf = ({ district, township, address }: Place) => ({
  province: pathOf(district)[0]!.name,
  city: cityOf(district)!.name,
  district: pathOf(district).at(-1)!.name,
  township,
  adcode: district,
  detail: address,
  source: 'gps',
})
