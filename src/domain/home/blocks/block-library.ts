import { entryIn } from '@/core/format/safe'
import { palette } from '@/core/ui/theme'
import type { HomeBlock, HomeBlockType } from './home-block'

/** A type of block as the console offers it. */
export interface BlockLibraryEntry {
  type: HomeBlockType
  name: string
  desc: string
  icon: string
}

const FAMILY_BLOCK_LIBRARY: readonly BlockLibraryEntry[] = [
  { type: 'serviceGrid', name: '服务分类六宫格', desc: '分类入口，可多选', icon: 'grip' },
  { type: 'comboBanner', name: '优选组合套餐', desc: '套餐推荐', icon: 'layer-group' },
  { type: 'experienceAds', name: '首页广告位', desc: '3 槽位轮播广告', icon: 'rectangle-ad' },
  { type: 'quickEntries', name: '快捷入口', desc: '横幅入口', icon: 'bolt' },
  { type: 'mallBanner', name: '适老商城入口', desc: '商城导流', icon: 'cart-shopping' },
  {
    type: 'articleSection',
    name: '居家养老指南',
    desc: '已发布文章，标题与数量可配',
    icon: 'book-open',
  },
  {
    type: 'paidContent',
    name: '精选内容/视频课程',
    desc: '付费内容管理上架课程，标题与数量可配',
    icon: 'circle-play',
  },
  { type: 'carousel', name: '轮播图', desc: '多图轮播', icon: 'images' },
  { type: 'productList', name: '商品推荐', desc: '商品列表', icon: 'bag-shopping' },
  { type: 'serviceGuarantee', name: '服务保障', desc: '保障条目', icon: 'shield-halved' },
  { type: 'noticeBar', name: '公告栏', desc: '公告滚动', icon: 'bullhorn' },
]

const CAREGIVER_BLOCK_LIBRARY: readonly BlockLibraryEntry[] = [
  { type: 'statsOverview', name: '数据概览', desc: '收入/完成统计', icon: 'chart-pie' },
  { type: 'currentTrip', name: '进行中行程', desc: '当前订单卡', icon: 'location-arrow' },
  { type: 'hallEntry', name: '抢单大厅入口', desc: '大厅导流', icon: 'bolt' },
  { type: 'myOrders', name: '我的订单', desc: '订单状态入口', icon: 'clipboard-list' },
  { type: 'incomeEntry', name: '收入与提现', desc: '收入入口', icon: 'wallet' },
  { type: 'trainingEntry', name: '培训考核', desc: '考核学堂入口', icon: 'graduation-cap' },
  { type: 'noticeBar', name: '公告栏', desc: '公告滚动', icon: 'bullhorn' },
  { type: 'serviceGuide', name: '服务指南', desc: '引导条目', icon: 'book-open' },
  { type: 'carousel', name: '轮播图', desc: '护理端活动', icon: 'images' },
  { type: 'blank', name: '空白间隔', desc: '留白间距', icon: 'minus' },
]

/** The blocks that one app's home can hold, in the order of the console's list. */
export const getLibrary = (end?: string): readonly BlockLibraryEntry[] =>
  end === 'family' ? FAMILY_BLOCK_LIBRARY : CAREGIVER_BLOCK_LIBRARY

/** Gives the base, or the first free one of base_1, base_2 … */
export function uniqueBlockKey(base: string, taken: readonly string[]): string {
  let key = base
  for (let n = 1; taken.includes(key); n++) key = `${base}_${n}`
  return key
}

/** Makes a new block with everything set. A type that no library lists has an empty title only. */
export function buildDefaultBlock<Type extends HomeBlockType>(
  type: Type,
  key: string,
): HomeBlock<Type>
export function buildDefaultBlock(type: string, key: string): HomeBlock
export function buildDefaultBlock(type: string, key: string): HomeBlock {
  const fields = entryIn(DEFAULTS, type)?.() ?? { title: '' }
  return { type, key, enabled: true, ...fields } as HomeBlock
}

type Defaults<Type extends HomeBlockType> = Omit<HomeBlock<Type>, 'type' | 'key' | 'enabled'>

/**
 * What each type of block begins with. These are functions, so that no two blocks share a list or a
 * record.
 */
const DEFAULTS: { [Type in HomeBlockType]: () => Defaults<Type> } = {
  serviceGrid: () => ({
    title: '服务分类',
    layout: { columns: 3, iconPosition: 'top' },
    radius: 16,
    categoryIds: [],
  }),
  comboBanner: () => ({ title: '优选组合套餐', packageIds: [], layout: 'horizontal' }),
  experienceAds: () => ({ carousel: { enabled: true, interval: 3 } }),
  quickEntries: () => ({
    items: [],
    hotEnabled: true,
    hotTitle: '热门服务',
    followDirectoryHot: true,
    hotItems: [],
  }),
  paidContent: () => ({ title: '精选内容', limit: 6 }),
  mallBanner: () => ({
    title: '适老商城',
    subtitle: '',
    link: { type: 'mall', value: 'mall', label: '适老商城' },
    bgColor: palette.mallBanner,
    icon: 'cart-shopping',
    badge: 'hot',
  }),
  articleSection: () => ({
    title: '居家养老指南',
    subtitle: '照护知识与实用技巧',
    limit: 6,
    link: { type: 'page', value: 'family-article-list', label: '全部文章' },
  }),
  carousel: () => ({
    slides: [{ image: '', link: null }],
    interval: 3,
    autoPlay: true,
    radius: 16,
  }),
  productList: () => ({
    title: '商品推荐',
    productIds: [],
    layout: 'horizontal',
    showPrice: true,
  }),
  serviceGuarantee: () => ({
    title: '服务保障',
    items: [
      { icon: 'shield-halved', title: '持证上岗', desc: '全部护理员持证，资质可查' },
      { icon: 'microphone', title: '全程录音', desc: '服务过程录音，安全可追溯' },
      { icon: 'heart-pulse', title: '双保险', desc: '服务意外险+第三方责任险' },
      { icon: 'store', title: '全国连锁', desc: '品牌连锁，标准化服务' },
    ],
  }),

  statsOverview: () => ({
    metrics: [
      { k: 'todayIncome', label: '今日收入', enabled: true },
      { k: 'todayDone', label: '今日完成', enabled: true },
      { k: 'ongoing', label: '进行中', enabled: true },
      { k: 'expectedIncome', label: '预计收入', enabled: true },
    ],
  }),
  currentTrip: () => ({ buttonText: '进入行程' }),
  hallEntry: () => ({
    title: '抢单大厅',
    subtitle: '海量订单 快来接单',
    buttonText: '进入大厅',
    link: { type: 'hall', value: 'hall', label: '抢单大厅' },
  }),
  myOrders: () => ({
    title: '我的订单',
    statuses: { pending: true, serving: true, done: true },
  }),
  incomeEntry: () => ({
    showBalance: true,
    buttonText: '查看收入',
    link: { type: 'income', value: 'income', label: '收入提现' },
  }),
  trainingEntry: () => ({
    title: '培训考核',
    subtitle: '提升技能 增加收入',
    link: { type: 'training', value: 'training', label: '考核学堂' },
  }),
  serviceGuide: () => ({
    title: '服务指南',
    items: [
      { icon: 'clipboard-list', title: '接单流程', desc: '查看工单→抢单→按时上门' },
      { icon: 'shield', title: '服务规范', desc: '打卡→录音→服务记录' },
      { icon: 'coins', title: '结算说明', desc: '完工即结算，可随时提现' },
    ],
  }),
  blank: () => ({ height: 12 }),

  noticeBar: () => ({ text: '欢迎使用晴禾乐居', items: [], link: null }),
}
