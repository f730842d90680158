import type { Keeper } from '@/console/elders/archives/archive-types'
import { isBought } from '@/core/status/order-status'
import { isGone } from '../../auth/deleted-accounts'
import { ownOr404, Refusal } from '../../core/answer'
import { accounts } from '../../core/auth'
import { isDay } from '../../core/clock'
import { maskedPhone } from '../../core/masks'
import type { Cities } from '../../core/scope'
import type { Db } from '../../core/store'
import { serviceOrders } from '../../orders/order-record'
import { cityOfFamily } from '../../users/family-city'
import { type Elder, elders } from '../elders'

export type AtDesk = { db: Db; now: number; cities: Cities }

/** Whether an elder has left the desks: she does with her family's account. */
const hasLeft = ({ db, now }: AtDesk, { accountId }: Elder) => {
  const family = db(accounts).get(accountId)
  return !!family && isGone(family, now)
}

/** The cities that serve an elder. One parent may live elsewhere than the other. */
export const citiesServing = (db: Db, { id, accountId }: Elder) =>
  db(serviceOrders)
    .list({ accountId }, (order) => !!order.elder_ids?.includes(id) && isBought(order))
    .map(({ city_id }) => city_id)

/** Whether an elder is one of some cities': her family's own, and each that serves her. */
const isElderOf = (db: Db, elder: Elder, holds: (cityId: number | undefined) => boolean) =>
  holds(cityOfFamily(db, elder.accountId).city_id) || citiesServing(db, elder).some(holds)

/** An elder of the caller's cities, or 404: any other is as good as none. */
export const deskElder = (asked: AtDesk, id: unknown) =>
  ownOr404(
    asked.db(elders).get(Number(id)),
    (elder) => !hasLeft(asked, elder) && isElderOf(asked.db, elder, asked.cities.reaches),
  )

/** Whether a list holds an elder: by its cities, and by her name, her family's phone or `more`. */
export function isListed(
  asked: AtDesk & { query: URLSearchParams },
  elder: Elder | undefined,
  more?: string | null,
) {
  const { db, cities, query } = asked
  if (!elder || hasLeft(asked, elder) || !isElderOf(db, elder, cities.has)) return false
  const keyword = (query.get('keyword') ?? '').trim().toUpperCase()
  if (!keyword) return true
  const texts = [elder.name, db(accounts).get(elder.accountId)?.phone, more]
  return texts.some((text) => text?.toUpperCase().includes(keyword))
}

export function keeperOf(db: Db, { accountId }: Elder): Keeper {
  const { phone, profile } = db(accounts).get(accountId) ?? {}
  return {
    user_id: accountId,
    user_real_name: profile?.realName,
    user_nickname: profile?.nickname,
    user_phone_masked: maskedPhone(phone),
  }
}

/** How the operation log names an elder: names repeat. */
export const elderInLog = ({ id, name }: Elder) => `老人 ${name}（档案 #${id}）`

/** The two days of a conclusion; null for one that is left empty. */
export function conclusionDays(sentDate: unknown, sentExpiry: unknown) {
  const date = dayOf(sentDate, '评估日期')
  const expiry = dayOf(sentExpiry, '有效期')
  if (date && expiry && expiry <= date) {
    throw new Refusal(400, 'BAD_DATE', '有效期必须晚于评估日期')
  }
  return { date, expiry }
}

function dayOf(sent: unknown, label: string) {
  if ((sent ?? '') === '') return null
  if (typeof sent === 'string' && isDay(sent)) return sent
  throw new Refusal(400, 'BAD_DATE', `${label}不是有效的日期`)
}
