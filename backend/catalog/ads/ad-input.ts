import type { CustomAd } from '@/domain/home/blocks/custom-ad/custom-ad'
import { listOf, richBlockOf } from '../../content/rich-blocks'
import { badField } from '../../core/answer'
import type { Caller } from '../../core/auth'
import {
  choiceField,
  type Fields,
  given,
  limitedText,
  numberField,
  requiredText,
  trimmedText,
} from '../../core/body'
import { isMoment } from '../../core/clock'
import type { Db } from '../../core/store'
import { publishPicture } from '../../files/publish-picture'
import type { AdItem, AdSlot } from '../home-content'

type Sent = { db: Db; caller: Caller; request: Request; body: Fields }
type Picture = (sent: unknown) => string

export const statusOf = (sent: unknown) => choiceField(sent, ['on', 'off'], '状态不正确')

/**
 * What a body changes of a record, its scope aside: its pictures are published. A key that it
 * leaves out changes nothing.
 */
export function adChanges({ db, caller, request, body }: Sent) {
  const samples = new URL('/sample/', request.url).href
  const picture: Picture = (sent) =>
    publishPicture(db, caller, trimmedText(sent).replace(samples, '/sample/'))
  return given<AdSlot>(body, {
    title: ['title', titleOf],
    content_type: [
      'content_type',
      (sent) => choiceField(sent, ['image', 'article'], '内容类型不正确'),
    ],
    jump_target: ['jump_target', (sent) => limitedText(sent, 500, '跳转目标')],
    interval_seconds: [
      'interval_seconds',
      (sent) =>
        numberField(sent, { least: 1, most: 600, whole: true }, '轮播间隔需为 1-600 的整数'),
    ],
    status: ['status', statusOf],
    sort_weight: [
      'sort_weight',
      (sent) => numberField(sent, { least: -1_000_000 }, '排序权重不正确'),
    ],
    start_at: ['start_at', (sent) => momentOf(sent, '00:00') || null],
    end_at: ['end_at', (sent) => momentOf(sent, '23:59') || null],
    items: ['slot_items', (sent) => itemsOf(sent, picture)],
  })
}

const titleOf = (sent: unknown) => requiredText(sent, 100, '广告位名称', '请填写卡位名称')

/** "YYYY-MM-DD HH:mm", or "" for none. A date alone gets `usualTime`. */
function momentOf(sent: unknown, usualTime: string) {
  const text = String(sent ?? '').trim()
  if (!text) return ''
  const [, date = '', time = usualTime] = /^(\S{10})(?: +(\d\d:\d\d)(?::\d\d)?)?$/.exec(text) ?? []
  if (!isMoment(date, time)) throw badField('时间格式不正确，请按 2026-01-01 00:00 填写')
  return `${date} ${time}`
}

export function checkWindow(start?: string | null, end?: string | null) {
  if (start && end && end < start) throw badField('结束时间不能早于开始时间')
}

function linkOf(sent: unknown) {
  const link = limitedText(sent, 2000, '跳转链接')
  if (link && !/^(https?:\/\/\S|\/(?![/\\\s]))/i.test(link)) {
    throw badField('跳转链接需为 APP 内路径（以 / 开头）或 http(s) 地址')
  }
  return link
}

const fieldsOf = (sent: unknown) => (typeof sent === 'object' && sent ? sent : {}) as Fields
const asTyped = (sent: unknown) => (typeof sent === 'string' ? sent : '')

const typeOf = (sent: unknown) =>
  choiceField(
    sent,
    ['article', 'product', 'business', 'image_ad', 'link', 'custom'],
    '内容项类型不正确',
  )

function itemsOf(sent: unknown, picture: Picture) {
  if (!Array.isArray(sent) || sent.length > 3) throw badField('每个卡位最多 3 个内容项')
  return sent.map(fieldsOf).map((item): AdItem => {
    const item_type = typeOf(item.item_type)
    const hasLink = item_type === 'link' || item_type === 'image_ad'
    const read = {
      item_type,
      target_id: limitedText(String(item.target_id ?? ''), 100, '跳转目标'),
      title: limitedText(item.title, 200, '标题'),
      subtitle: limitedText(item.subtitle, 100, '副标题'),
      summary: limitedText(item.summary, 300, '描述摘要'),
      image_url: picture(item.image_url),
      link_url: hasLink ? linkOf(item.link_url) : '',
    }
    if (item_type === 'custom') {
      return { ...read, custom_data: customOf(fieldsOf(item.custom_data), picture) }
    }
    const needed = { image_ad: read.image_url, link: read.link_url }[item_type as string]
    if (!(needed ?? read.target_id)) throw badField('有内容项缺少图片、链接或跳转目标')
    return read
  })
}

function customOf(sent: Fields, picture: Picture): CustomAd {
  const mainTitle = requiredText(sent.mainTitle, 30, '自定义内容主标题', '自定义内容未填写主标题')
  const jumpType = choiceField(
    sent.jumpType ?? 'none',
    ['none', 'internal', 'external'],
    '跳转方式不正确',
  )
  const startAt = momentOf(sent.startAt, '00:00')
  const endAt = momentOf(sent.endAt, '23:59')
  checkWindow(startAt, endAt)
  return {
    mainTitle,
    subtitle: limitedText(sent.subtitle, 50, '自定义内容副标题'),
    coverUrl: picture(sent.coverUrl),
    buttonText: limitedText(sent.buttonText, 10, '自定义内容按钮文案'),
    richBlocks: listOf(sent.richBlocks).map((block) =>
      richBlockOf(fieldsOf(block), { picture, text: asTyped }),
    ),
    badgeText: limitedText(sent.badgeText, 6, '自定义内容角标文案'),
    badgeColor: limitedText(sent.badgeColor, 30, '角标颜色'),
    textColor: limitedText(sent.textColor, 30, '文字颜色'),
    bgColor: limitedText(sent.bgColor, 30, '背景色'),
    textAlign: choiceField(sent.textAlign ?? 'left', ['left', 'center', 'right'], '文字对齐不正确'),
    jumpType,
    jumpTarget: jumpType === 'none' ? '' : linkOf(sent.jumpTarget),
    startAt,
    endAt,
    status: statusOf(sent.status ?? 'on'),
  }
}
