import type { PlatformConfig } from '@/console/settings/system/system-requests'
import { Refusal } from '../core/answer'
import { limitedText, trimmedText } from '../core/body'
import { localTime } from '../core/clock'
import { ADMINS, NATIONAL_ADMINS } from '../core/guard'
import type { Area } from '../core/platform'
import { readSetting, saveSetting } from '../core/settings'
import type { Db } from '../core/store'
import { refuseOutdated, withVersion } from '../core/versions'
import { type OrderRecord, visitTime } from './order-record'

const PATH = '/api/v1/admin/config/platform'
const KEY = 'platform_basics'
const DEFAULTS: PlatformConfig = { name: '晴禾乐居', logo: '', serviceHours: '00:00-24:00' }
const HOURS = /^((?:[01]\d|2[0-3]):[0-5]\d)-((?:[01]\d|2[0-3]):[0-5]\d|24:00)$/

export const basicsOf = (db: Db) => (readSetting(db, KEY) ?? DEFAULTS) as PlatformConfig

/**
 * Refuses a visit that begins outside the service hours. The routes ask, not `placeOrder`: sample
 * data has to come about whatever the hours are.
 */
export function refuseOutsideHours(db: Db, order: OrderRecord, now: number) {
  const { serviceHours } = basicsOf(db)
  const [from = '', to = ''] = serviceHours.split('-')
  // "At once" may be booked with an hour that has passed.
  const begins = localTime(Math.max(visitTime(order), now)).slice(11, 16)
  if (begins < from || begins >= to) {
    throw new Refusal(400, 'OUTSIDE_HOURS', `服务时间为 ${serviceHours}，请预约该范围内的上门时间`)
  }
}

/** The service hours, and the name and logo that are saved with them. */
export const platformBasics: Area = {
  name: 'platform-basics',
  routes(api) {
    api.get(PATH, ADMINS, ({ db }) => withVersion(basicsOf(db)))

    api.put(
      PATH,
      { ...NATIONAL_ADMINS, action: '修改平台基础配置' },
      ({ db, body, request, logAs }) => {
        refuseOutdated(request, basicsOf(db))
        if (!limitedText(body.name, 50, '平台名称')) {
          throw new Refusal(400, 'NO_NAME', '平台名称不能为空')
        }
        const logo = limitedText(body.logo, 500, 'Logo 地址')
        if (logo && !/^https?:\/\/\S+$/i.test(logo)) {
          throw new Refusal(400, 'BAD_LOGO', 'Logo 地址需以 http:// 或 https:// 开头')
        }
        const serviceHours = trimmedText(body.serviceHours)
        const [, from = '', to = ''] = HOURS.exec(serviceHours) ?? []
        if (from >= to) {
          throw new Refusal(400, 'BAD_HOURS', '服务时间范围格式应为 08:00-20:00，且开始早于结束')
        }
        saveSetting(db, KEY, { name: body.name, logo, serviceHours })
        logAs(`服务时间范围 ${serviceHours}`)
        return { ok: true }
      },
    )
  },
}
