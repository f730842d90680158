import { own } from '../../core/answer'
import type { Caller } from '../../core/auth'
import { type Fields, limitedText } from '../../core/body'
import { pick } from '../../core/pick'
import type { Area } from '../../core/platform'
import type { Cities } from '../../core/scope'
import type { Db } from '../../core/store'
import { shownPicture } from '../../files/shown-picture'
import { openedCities } from '../../location/cities'
import { type AdItem, type AdSlot, adSlots } from '../home-content'
import { badField, choiceOf, given, numberOf } from './sent-values'

const ADS = '/api/v1/admin/ads'

const AD_EDITORS = { codes: ['content.publish', 'mall.view', 'mall.edit'] }
const PUBLISHERS = { codes: ['content.publish'] }

/** The one slot that those who keep the catalogue may edit too. */
const CAROUSEL = 'family_hk_banners'

/** The advertising places, as far as the housekeeping carousel's editor needs them. */
export const deskAdSlots: Area = {
  name: 'desk-ad-slots',
  routes(api) {
    // Editors take the first record: that of the caller's own level.
    api.get(ADS, AD_EDITORS, (call) => {
      const rank = ({ city_id }: AdSlot) => Number(city_id !== (call.cities.only ?? null))
      const code = call.query.get('slot')
      return call
        .db(adSlots)
        .list((slot) => (!code || slot.slot_code === code) && isWithinReach(call, slot))
        .sort((a, b) => rank(a) - rank(b))
        .map((slot) => ({ ...headOf(slot), item_count: slot.items.length }))
    })

    api.get(`${ADS}/:id`, AD_EDITORS, (call) => detailOf(slotOf(call)))

    api.put(
      `${ADS}/:id`,
      { ...AD_EDITORS, unlessWithdrawn: ['ads.publish'], action: '保存广告位' },
      (call) => {
        const { db, caller, body, cities, note } = call
        const opened = slotOf(call)
        const slot = cities.only === undefined ? opened : copyOfCity(db, opened, cities.only)
        const changes = given<AdSlot>(body, {
          interval_seconds: ['interval_seconds', intervalOf],
          status: ['status', choiceOf(['on', 'off'], '状态')],
          items: ['slot_items', (sent) => itemsOf(db, caller, sent, opened.items)],
        })
        const isHeld = cities.only !== undefined && db(openedCities).get(cities.only)?.isFranchise
        note(slot.title)
        return detailOf(
          db(adSlots).update(slot.id, { ...changes, ...(isHeld && { review_status: 'pending' }) }),
        )
      },
    )
  },
}

interface Call {
  db: Db
  params: Record<string, string>
  cities: Cities
  may(rights: typeof PUBLISHERS): boolean
}

const isWithinReach = ({ cities, may }: Call, { city_id, slot_code }: AdSlot) =>
  (city_id === null || cities.reaches(city_id)) && (slot_code === CAROUSEL || may(PUBLISHERS))

const slotOf = (call: Call) =>
  own(call.db(adSlots).get(Number(call.params.id)), (slot) => isWithinReach(call, slot))

const headOf = (slot: AdSlot) =>
  pick(slot, ['id', 'slot_code', 'title', 'interval_seconds', 'city_id', 'status', 'review_status'])

const detailOf = (slot: AdSlot) => ({ ...headOf(slot), items: slot.items })

/** A city never changes the national record. */
const copyOfCity = (db: Db, { id: _, ...slot }: AdSlot, city_id: number) =>
  db(adSlots).find({ slot_code: slot.slot_code, city_id }) ??
  db(adSlots).insert({ ...slot, city_id })

const intervalOf = (sent: unknown) =>
  numberOf(sent, '轮播间隔需为 1-600 的整数', { least: 1, most: 600, whole: true })

/** Pictures are read here; an item of another kind only comes back as it is stored. */
function itemsOf(db: Db, caller: Caller, sent: unknown, stored: AdItem[]) {
  if (!Array.isArray(sent) || sent.length > 3) throw badField('轮播图最多 3 张')
  return sent.map((item: Fields | null): AdItem => {
    if (item?.item_type !== 'image_ad') {
      const kept = stored.find((one) => JSON.stringify(one) === JSON.stringify(item))
      if (!kept) throw badField('广告位内容已被他人修改，请刷新后重试')
      return kept
    }
    const title = limitedText(item.title, 50, '主标题')
    const image_url = shownPicture(db, caller, item.image_url)
    if (!title || !image_url) throw badField('每张轮播图都需要主标题和封面大图')
    return {
      ...{ item_type: 'image_ad', title, image_url, link_url: linkOf(item.link_url) },
      subtitle: limitedText(item.subtitle, 100, '副标题'),
      summary: limitedText(item.summary, 300, '描述摘要'),
      target_id: limitedText(item.target_id, 100, '跳转目标') || undefined,
    }
  })
}

function linkOf(sent: unknown) {
  const link = limitedText(sent, 500, '跳转链接')
  if (link && !/^(https?:\/\/|\/(?![/\\]))/i.test(link)) {
    throw badField('跳转链接需为 APP 内路径（以 / 开头）或 http(s) 地址')
  }
  return link
}
