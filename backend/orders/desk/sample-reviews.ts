import type { Account } from '../../core/auth'
import { MINUTE } from '../../core/clock'
import { among, type Db } from '../../core/store'
import { moveOrder } from '../order-moves'
import { serviceOrders } from '../order-record'
import { keepReview, tellModerators } from '../reviews'

/** The sample reviews. One without a name is anonymous. */
const SAID: [star: number, name: string, content: string, tags: string[], photo?: string][] = [
  [
    5,
    '小吴',
    '阿姨手脚麻利，走之前还把厨房收拾干净了，我妈很喜欢她。',
    ['服务专业', '准时上门'],
    'service',
  ],
  [4, '郑先生', '整体不错，翻身的手法很专业，就是比约好的时间晚了十分钟。', ['服务专业']],
  [3, '', '该做的都做了，不过和老人交流不多。', []],
  [5, '马姐', '很有耐心，每一步都先跟老人说清楚再做。', ['态度亲切'], 'service-massage'],
  [2, '胡女士', '约的一个小时，四十分钟就走了，希望平台核实。', []],
  [5, '', '', ['准时上门']],
  [1, '', '护理员让我们加微信，说下次不走平台更便宜。', []],
]

/** Adds what these families say of most of their finished orders. One review has to be held. */
export function addSampleReviews(db: Db, families: Account[], city: number) {
  const accountId = among(families.map(({ id }) => id))
  const done = db(serviceOrders).list({ accountId, status: 'completed' })
  for (const [at, [star, user_name, content, tags, photo]] of SAID.entries()) {
    // The start is shifted by city, or the two would say the same, row by row.
    const order = done[(at + city * 4) % done.length]!
    const now = Date.parse(order.reported_at!) + 50 * MINUTE
    const platform_star = Math.max(star, 3)
    const said = {
      star,
      caregiver_star: star,
      user_name,
      is_anonymous: !user_name,
      content,
      tags,
      platform_star,
      platform_content: star === 5 ? '下单方便，进度一目了然。' : '',
      images: photo ? [`/sample/${photo}.webp`] : [],
      scores: {
        responseSpeed: platform_star,
        serviceQuality: platform_star,
        afterSale: platform_star,
        priceTransparency: 4,
      },
    }
    moveOrder(db, order, 'review', { now, by: order.accountId })
    const review = keepReview(db, order, said, now)
    if (star < 3) tellModerators(db, review, now)
  }
}
