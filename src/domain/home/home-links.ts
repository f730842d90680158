import { entryIn, safeObject } from '@/core/format/safe'
import { asPath } from '@/core/router/params'
import type { Path } from '@/core/router/safe-router'
import type { IconName } from '@/core/ui/icon/glyphs'
import type { Tone } from '@/core/ui/theme'
import type { AdSlotItem } from './blocks/ad-slot'
import type { HomeBlockLink } from './blocks/home-block'

/**
 * Where a tap on the home leads. What people wrote at the console decides it, so paths stay inside
 * the app and only web pages open outside of it.
 */
export type Destination =
  | { path: Path; params?: Record<string, unknown>; needsLogin?: boolean }
  | { webPage: string }
  | { alert: [title: string, text: string] }

interface BusinessRoute {
  label: string
  icon: IconName
  tone: Tone
  route: Path
  params?: Record<string, string>
}

const category = (categoryId: number, section?: string) => ({
  route: '/family/category' as const,
  params: { categoryId: String(categoryId), ...(section && { section }) },
})

export const HOME_BUSINESS_ROUTES: Readonly<Record<string, BusinessRoute>> = {
  'cat-1': { label: '居家生活照料', icon: 'house-chimney', tone: 'brand', ...category(1) },
  'cat-2': { label: '专业医疗护理', icon: 'staff-snake', tone: 'cyan', ...category(2) },
  'cat-3': { label: '康复理疗训练', icon: 'dumbbell', tone: 'warning', ...category(3) },
  'cat-5': { label: '适老化&辅具', icon: 'person-cane', tone: 'plum', ...category(5) },
  'cat-6': { label: '文娱节日关怀', icon: 'gift', tone: 'pink', ...category(6) },
  'cat-4': { label: '康养生态服务', icon: 'hand-holding-heart', tone: 'navy', ...category(4) },
  mall: { label: '适老商城', icon: 'cart-shopping', tone: 'pink', route: '/mall' },
  packages: {
    label: '优选组合套餐',
    icon: 'box-open',
    tone: 'orange',
    route: '/family/packages',
  },
  activity: {
    label: '社区活动',
    icon: 'people-group',
    tone: 'info',
    ...category(6, 'c5-activity'),
  },
  festival: {
    label: '节日关怀',
    icon: 'champagne-glasses',
    tone: 'violet',
    ...category(6, 'c5-festival,c5-photo'),
  },
}

/** The beginnings of the paths that an ad may open inside the app. */
const INTERNAL_ROUTE_PREFIXES = [
  '/family/',
  '/mall',
  '/caregiver/',
  '/admin',
  '/branch',
  '/login',
  '/register',
  '/profile',
  '/orders',
  '/notifications',
  '/cart',
]

const isWebPage = (address: string) => /^https?:\/\//i.test(address)

/**
 * Reads a path as somebody typed it, perhaps without its "/". Gives nothing for one that leaves the
 * app.
 */
export function appPathOf(text: string) {
  if (!text || /^\s*([a-z][a-z\d+.-]*:|[/\\]{2})/i.test(text)) return undefined
  return asPath(text.startsWith('/') ? text : `/${text}`)
}

function inApp(text: string, params?: Record<string, unknown>): Destination | undefined {
  const path = appPathOf(text)
  return path && { path, params }
}

const withId = (path: Path, id: unknown): Destination | undefined =>
  Number(id) ? { path, params: { id: Number(id) } } : undefined

const PAGES: Record<string, Destination> = {
  mall: { path: '/mall' },
  coupon: { path: '/family/coupons', needsLogin: true },
  member: { path: '/family/member', needsLogin: true },
  orders: { path: '/family/mall-orders', needsLogin: true },
  packages: { path: '/family/packages' },
  'family-article-list': { path: '/family/article-list' },
  'family-video-list': { path: '/family/video-list' },
}

/** Follows the link of a block. */
export function blockLinkDestination(link?: HomeBlockLink | null): Destination | undefined {
  const value = String(link?.value ?? '')
  switch (link?.type) {
    case 'category': {
      const itemId = /^service-item-(.*)/.exec(value)?.[1]
      if (itemId === undefined) {
        return { path: '/family/category', params: { categoryId: Number(value) } }
      }
      return Number(itemId)
        ? { path: '/family/booking', params: { itemId: Number(itemId) } }
        : undefined
    }
    case 'product':
      return { path: '/family/mall-product', params: { id: Number(value) } }
    case 'package':
      return { path: '/family/package', params: { id: Number(value) } }
    case 'mall':
    case 'coupon':
    case 'member':
      return PAGES[link.type]
    case 'page': {
      const id = value.split('id=')[1]
      if (value.startsWith('family-article-detail')) return withId('/family/article', id)
      if (value.startsWith('family-video-content')) return withId('/family/video-content', id)
      return entryIn(PAGES, value)
    }
    default:
      return undefined
  }
}

/** Follows the link of a quick entry or of the mall banner: a block's link or a path. */
export function adLinkDestination(link?: HomeBlockLink | string | null): Destination | undefined {
  if (!link) return undefined
  if (typeof link !== 'string') return blockLinkDestination(link)
  const [path = '', query = ''] = link.split('?')
  const params = query.split('&').flatMap((pair) => {
    const [name, value = ''] = pair.split('=')
    return name ? [[name, /^\d+$/.test(value) ? Number(value) : decoded(value)]] : []
  })
  return inApp(path, Object.fromEntries(params))
}

function decoded(text: string) {
  try {
    return decodeURIComponent(text)
  } catch {
    return text
  }
}

const HINT = '提示'

function internalDestination(text: string): Destination {
  if (!text.startsWith('/')) return { alert: [HINT, '链接格式不正确'] }
  const path = asPath(text)
  return path && INTERNAL_ROUTE_PREFIXES.some((prefix) => path.startsWith(prefix))
    ? { path }
    : { alert: ['页面暂未开放', '该链接指向的页面暂未开放，敬请期待'] }
}

/** The kinds of targets that a picture ad names in front of their id. */
const TARGETS: Record<string, Path> = {
  product: '/family/mall-product?id=',
  service: '/family/booking?itemId=',
  article: '/family/article?id=',
}

const targetDestination = (kind: string, id: string) =>
  inApp(TARGETS[kind] + encodeURIComponent(id))

/** Follows an item of an ad slot. Its parameters travel as texts in the path. */
export function slotItemDestination(item: AdSlotItem): Destination | undefined {
  const target = String(item.target_id ?? '')
  const link = String(item.link_url ?? '')
  switch (item.item_type) {
    case 'article':
    case 'product':
      return target ? targetDestination(item.item_type, target) : undefined
    case 'business':
      return target ? businessDestination(target) : undefined
    case 'image_ad': {
      if (isWebPage(link)) return { webPage: link }
      const [, kind, id = ''] = /^(product|service|article):(.*)/.exec(target) ?? []
      if (kind) return targetDestination(kind, id)
      if (link.startsWith('/')) return internalDestination(link)
      if (!target) return { alert: [HINT, '该广告暂未配置跳转'] }
      return isWebPage(target) ? { webPage: target } : undefined
    }
    case 'link':
      if (!link) return undefined
      return isWebPage(link) ? { webPage: link } : internalDestination(link)
    case 'custom':
      return customDestination(item)
    default:
      return undefined
  }
}

function businessDestination(target: string): Destination | undefined {
  const business = entryIn(HOME_BUSINESS_ROUTES, target)
  if (!business) return { alert: ['页面暂未开放', '该业务暂未开放，敬请期待'] }
  const { route, params = {} } = business
  const query = Object.entries(params).map(
    ([name, value]) => `${name}=${encodeURIComponent(value)}`,
  )
  return inApp(query.length > 0 ? `${route}?${query.join('&')}` : route)
}

function customDestination({ custom_data }: AdSlotItem): Destination | undefined {
  const { jumpType, jumpTarget } = safeObject(custom_data)
  const target = String(jumpTarget ?? '')
  if (jumpType === 'external') {
    return isWebPage(target) ? { webPage: target } : { alert: [HINT, '该广告链接格式不正确'] }
  }
  if (jumpType !== 'internal' || !target) return undefined
  return target.startsWith('/') ? internalDestination(target) : inApp(target)
}
