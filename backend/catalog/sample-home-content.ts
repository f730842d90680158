import type { AdSlot } from './home-content'
import type { ItemRecord } from './items'

/** One service each. The trial bath has no other way into the booking than its ad. */
const OFFERS = [
  { service: '首次体验上门助浴', title: '助浴首单', picture: 'bath' },
  { service: '居家助餐', title: '居家助餐', picture: 'meal' },
  { service: '居家安全巡检', title: '安全巡检', picture: 'safety' },
]

export const sampleAdSlots = (itemNamed: (name: string) => ItemRecord) =>
  OFFERS.map(({ service, title, picture }, at): Omit<AdSlot, 'id'> => {
    const { id, price } = itemNamed(service)
    return {
      slot_code: `family_home_mid_${at + 1}`,
      title,
      interval_seconds: 4,
      city_id: null,
      status: 'on',
      items: [
        {
          item_type: 'image_ad',
          target_id: `service:${id}`,
          title: `${title}¥${price}`,
          image_url: `/sample/ad-${picture}.webp`,
        },
      ],
    }
  })

/** The newest comes last. */
export const sampleArticles = [
  {
    title: '卧床老人怎样预防压疮：翻身、减压和皮肤检查',
    cover_url: '/sample/article-bed.webp',
    summary: '每两小时翻一次身还不够，这三个部位最容易被忽略。',
    ...{ category: '照护知识', read_count: 3860, daysAgo: 40 },
  },
  {
    title: '浴室里的六处改动，让父母少摔一跤',
    cover_url: '/sample/article-bathroom.webp',
    summary: '扶手装多高、地垫选哪种，照着做就行。',
    ...{ category: '居家安全', read_count: 5214, daysAgo: 31 },
  },
  {
    title: '老人吃饭总呛咳，先从坐姿和食物软硬改起',
    cover_url: '/sample/article-meal.webp',
    summary: '吞咽困难的早期信号，以及什么时候该去医院。',
    ...{ category: '照护知识', read_count: 2947, daysAgo: 22 },
  },
  {
    title: '申请长护险评估要准备什么',
    cover_url: '/sample/article-insurance.webp',
    summary: '从提出申请到护理员上门，一篇看懂流程。',
    ...{ category: '政策解读', read_count: 7351, daysAgo: 15 },
  },
  {
    title: '出院第一周，家属最该盯住的五件事',
    cover_url: '/sample/article-discharge.webp',
    summary: '用药、伤口、饮食、活动和复诊，列成一张表。',
    ...{ category: '院后照护', read_count: 1682, daysAgo: 8 },
  },
  {
    title: '教爸妈认出这四种新骗局',
    cover_url: '/sample/article-fraud.webp',
    summary: '冒充客服、高息理财、免费体检、假冒亲人，话术都在这里。',
    ...{ category: '防骗提醒', read_count: 4409, daysAgo: 3 },
  },
]
