import type { ItemRecord } from './items'

export const sampleBlocks = [
  ['cleaning', '家庭保洁', 'broom', '日常 · 深度 · 擦窗'],
  ['appliance', '家电清洗', 'spray-can-sparkles', '空调 · 油烟机'],
  ['housemaid', '保姆月嫂', 'user-group', '住家 · 白班 · 钟点'],
  ['maternity', '母婴护理', 'baby', '产后 · 育儿'],
  ['elder_care', '老人陪护', 'hand-holding-heart', '起居 · 陪伴'],
  ['repair', '居家维修', 'screwdriver-wrench', '水电 · 疏通'],
  ['moving', '搬家服务', 'truck-fast', '打包 · 搬运'],
  ['laundry', '洗衣熨烫', 'shirt', '洗烫 · 收纳'],
  ['first_clean', '开荒保洁', 'bucket', '新居 · 装修后'],
].map(([key = '', name = '', icon = '', subtitle = ''], at) => ({
  ...{ key, name, icon, subtitle, sort: at + 1, visible: true },
}))

export const sampleSubcategories = ['保洁类', '整理类', '家电清洗', '居间服务']

export const sampleProviders = [
  { company_name: '蓉城好阿姨家政', contact_name: '周敏', contact_phone: '02885550161' },
  { company_name: '山城洁家服务', contact_name: '谭勇', contact_phone: '02363550172' },
]

const inZone = (hk_block: string, sub_type: string, worker_type: string): Partial<ItemRecord> => ({
  ...{ hk_block, sub_type, worker_type },
  ...{ service_kind: 'instant', pricing_unit: 'per_time', archive_type: 'housekeeping' },
})

/** Where the housekeeping items of the price list stand in the zone. */
export const zoneSpecials: Record<string, Partial<ItemRecord>> = {
  '日常保洁（2小时）': inZone('cleaning', '保洁类', '保洁员'),
  '深度保洁（4小时）': inZone('cleaning', '保洁类', '保洁员'),
  老人卧室清洁: inZone('cleaning', '保洁类', '保洁员'),
  玻璃清洗: inZone('cleaning', '保洁类', '保洁员'),
  衣柜整理收纳: inZone('laundry', '整理类', '收纳师'),
  衣物洗烫: inZone('laundry', '整理类', '洗护师'),
  空调清洗: inZone('appliance', '家电清洗', '清洗师傅'),
  油烟机清洗: inZone('appliance', '家电清洗', '清洗师傅'),
}

/** Title, subtitle, picture and the block that a tap opens. */
const banners = [
  ['家庭保姆·3天无忧退换', '严选认证 · 价格透明', 'article-meal', 'housemaid'],
  ['长辈的家，每周干净一次', '日常保洁 2 小时起', 'article-bathroom', 'cleaning'],
].map(([title, subtitle, picture, key]) => ({
  item_type: 'image_ad' as const,
  title,
  subtitle,
  image_url: `/sample/${picture}.webp`,
  link_url: `/family/hk-block?key=${key}`,
}))

export const sampleCarousel = {
  slot_code: 'family_hk_banners',
  title: '家政专区营销位',
  interval_seconds: 3,
  city_id: null,
  status: 'on' as const,
  items: banners,
}
