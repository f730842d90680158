import type { BrandConfig } from '@/console/settings/brand/brand-types'
import { Answer, badField, Refusal } from '../core/answer'
import type { Caller } from '../core/auth'
import { dialFault, limitedText, trimmedText } from '../core/body'
import { localTime } from '../core/clock'
import { ANY_STAFF, NATIONAL_ADMINS, staffName } from '../core/guard'
import { pick } from '../core/pick'
import type { Area } from '../core/platform'
import { readJson } from '../core/read-body'
import { readSetting, saveSetting } from '../core/settings'
import type { Db } from '../core/store'
import { refuseOutdated, versionOf, withVersion } from '../core/versions'
import { FileAnswer } from '../files/file-answer'
import { consoleUpload, fileAddress, publish } from '../files/stored-files'
import { type Icons, renderIcons } from './brand-icons'

interface Brand {
  app_name: string
  /** The uploaded picture, its public path, and what was drawn from it. */
  icon?: { key: string; path: string; sizes: Icons }
  updated_by?: string
  updated_at?: string
}

const DESK = '/api/v1/admin/config/brand'

const brandOf = (db: Db) => (readSetting(db, 'brand') ?? { app_name: '' }) as Brand

const formPart = ({ app_name, icon }: Brand) => ({ app_name, icon_key: icon?.key ?? '' })

function shown(asked: { db: Db; request: Request; now: number }) {
  const { app_name, icon } = brandOf(asked.db)
  return { app_name, icon_url: icon ? fileAddress(asked, icon.path) : '' }
}

/** What the apps call themselves, and say about their operator. What is empty, they fill in. */
export const brand: Area = {
  name: 'brand',
  configKeys: { platform_info: { default: {}, shape: { faultOf: faultOfInfo } } },
  routes(api, blobs, { transact }) {
    async function drawn(caller: Caller, key: string | undefined) {
      if (!key) return undefined
      const file = transact((db) => consoleUpload(db, caller, key))
      return { key: file.key, sizes: await renderIcons(blobs, file) }
    }

    api.get('/api/v1/meta/brand', 'public', shown)

    api.get('/api/v1/meta/brand/icons/:name', 'public', ({ db, params }) => {
      const sizes = Object.entries(brandOf(db).icon?.sizes ?? {})
      const file = sizes.find(([name]) => name === params.name)?.[1]
      const answer = file
        ? new FileAnswer(blobs, { ...file, type: 'image/png' }, { range: null, download: false })
        : new Answer(302, undefined, { location: '/favicon.ico' })
      answer.headers['cache-control'] = 'max-age=3'
      return answer
    })

    api.get(DESK, ANY_STAFF, (call): BrandConfig => {
      const stored = brandOf(call.db)
      return {
        ...shown(call),
        ...withVersion(formPart(stored)),
        ...pick(stored, ['updated_by', 'updated_at']),
      }
    })

    api.put(
      DESK,
      { ...NATIONAL_ADMINS, action: '品牌设置' },
      ({ db, caller, now, request, logAs, body: { app_name, icon } }) => {
        refuseOutdated(request, formPart(brandOf(db)))
        saveSetting(db, 'brand', {
          app_name,
          icon: icon && { ...icon, path: publish(db, caller, icon.key) },
          updated_by: staffName(caller),
          updated_at: localTime(now),
        } satisfies Brand)
        logAs(`APP 名称「${app_name || '默认'}」，${icon ? '自定义' : '内置'}图标`)
        return { ok: true, version: versionOf(formPart(brandOf(db))) }
      },
      async (request: Request, now: number, caller?: Caller) => {
        const { body, fingerprint } = await readJson(request, now)
        if (typeof body.app_name !== 'string' || typeof body.icon_key !== 'string') {
          throw badField('参数 app_name 或 icon_key 缺失或格式不正确')
        }
        const app_name = limitedText(body.app_name, 20, 'APP 名称')
        return { body: { app_name, icon: await drawn(caller!, body.icon_key) }, fingerprint }
      },
    )

    api.post(
      `${DESK}/regen-icons`,
      { ...NATIONAL_ADMINS, action: '重新生成图标' },
      ({ db, body: icon }) => {
        const stored = brandOf(db)
        if (!icon) throw new Refusal(400, 'NO_ICON', '尚未上传自定义图标')
        // An icon that was saved meanwhile has brought its own sizes.
        if (stored.icon?.key === icon.key) {
          saveSetting(db, 'brand', { ...stored, icon: { ...stored.icon, ...icon } })
        }
        return { ok: true }
      },
      async (_request: Request, _now: number, caller?: Caller) => ({
        body: await drawn(caller!, transact(brandOf).icon?.key),
        fingerprint: '',
      }),
    )
  },
}

/** The apps open no address of another form. */
const LINKS = { siteUrl: '官网首页地址', rateUrl: '去评分链接', feedbackUrl: '投诉入口链接' }

function faultOfInfo(value: unknown) {
  const isRecord = typeof value === 'object' && value !== null && !Array.isArray(value)
  if (!isRecord || Object.values(value).some((text) => typeof text !== 'string')) {
    return '品牌与资质的各项需为文本'
  }
  const info = value as Record<string, string>
  const phone = trimmedText(info.supervisePhone)
  if (!phone) return '客服电话（归口）不能为空'
  if (phone.length > 30) return '客服电话过长'
  const dead = Object.entries(LINKS).find(
    ([name]) => !/^(https?:\/\/.+|tel:.+|)$/i.test(trimmedText(info[name])),
  )
  return dead ? `${dead[1]}需以 https:// 开头` : dialFault(phone)
}
