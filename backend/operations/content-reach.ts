import type { DataHubContent } from '@/console/operations/data-hub/data-hub-requests'
import { articles, asContent, isLive } from '../content/article-record'
import { cityNow, type Scoped } from '../content/content-scope'
import { courseContent } from '../content/course-reactions'
import { videoCourses } from '../content/course-record'
import { type Content, contentComments, interactions } from '../content/interactions'
import { percent } from '../overview/figures'
import { ordersIn, totalsOf, tradesOf } from '../overview/trade'
import type { Counting } from './counts'

/**
 * Whether an entry counts, as the content's own lists have it: nationwide, or of the caller's
 * cities.
 */
const isListed = ({ db, cities }: Counting, entry: Scoped) =>
  entry.city_id === null || cities.has(cityNow(db, entry))

export const articlesOf = (call: Counting) =>
  call.db(articles).list((one) => one.status !== 'deleted' && isListed(call, one))

export const sumOf = <Key extends string>(rows: Record<Key, number>[], key: Key) =>
  rows.reduce((sum, row) => sum + row[key], 0)

/** How often content was opened, liked and so on. What moderation has removed does not count. */
function countsOf({ db }: Counting, content: Content, since: number) {
  const isRecent = ({ at }: { at: number }) => at >= since
  const of = (kind: 'click' | 'read' | 'like' | 'favorite' | 'share') =>
    db(interactions).count({ ...content, kind, status: 'published' }, isRecent)
  return {
    clicks: of('click'),
    reads: of('read'),
    likes: of('like'),
    favorites: of('favorite'),
    shares: of('share'),
    comments: db(contentComments).count({ ...content, status: 'published' }, isRecent),
  }
}

/** Reads of the time before each was recorded count where the whole life of the article does. */
export function articleReach(call: Counting, since = 0) {
  return articlesOf(call)
    .filter((one) => isLive(one, call.now) || one.status === 'offline')
    .map((one) => {
      const { id, title, category, earlier_reads, created_at } = one
      const { clicks, reads, ...counts } = countsOf(call, asContent(one), since)
      const earlier = Date.parse(created_at) >= since ? earlier_reads : 0
      const ctr = Math.min(100, percent(reads, clicks))
      return { id, title, category, ...counts, reads: reads + earlier, ctr }
    })
    .sort((a, b) => b.reads - a.reads)
}

export const courseReach = (call: Counting, since = 0) =>
  call
    .db(videoCourses)
    .list((one) => isListed(call, one))
    .map((course) => ({ course, ...countsOf(call, courseContent(course.id), since) }))

/** The reach of articles and courses from a day on, or of all times. */
export function contentReach(call: Counting, from: { day: string; at: number }): DataHubContent {
  const list = articleReach(call, from.at)
  const trades = tradesOf(call.db, call.cities).filter(
    ({ order, day }) => order.order_type === 'video' && day >= from.day,
  )
  const bought = ordersIn(trades).filter(({ order }) => order.status !== 'refunded')
  const sold = bought.map(({ order }) => order.items_snapshot[0]?.id)
  const courses = courseReach(call, from.at)
    .map(({ course, clicks, likes, favorites, comments }) => {
      const { id, title, price, status, price_mode } = course
      const sales = sold.filter((one) => one === id).length
      return {
        id,
        title,
        price,
        status,
        likes,
        favorites,
        comments,
        sales,
        plays: clicks,
        priceMode: price > 0 ? 'paid' : price_mode,
        convertRate: Math.min(100, percent(sales, clicks)),
      }
    })
    .sort((a, b) => b.plays - a.plays)
  const offered = courses.filter(({ status }) => status === 'published')
  return {
    list,
    totals: {
      articles: list.length,
      reads: sumOf(list, 'reads'),
      likes: sumOf(list, 'likes'),
      comments: sumOf(list, 'comments'),
      shares: sumOf(list, 'shares'),
      favorites: sumOf(list, 'favorites'),
    },
    videos: {
      list: courses,
      totals: {
        videos: offered.length,
        paidVideos: offered.filter(({ sales }) => sales > 0).length,
        plays: sumOf(offered, 'plays'),
        likes: sumOf(offered, 'likes'),
        comments: sumOf(offered, 'comments'),
        favorites: sumOf(offered, 'favorites'),
        buyers: new Set(bought.map(({ order }) => order.accountId)).size,
        revenue: totalsOf(trades).gmv,
        purchases: bought.length,
      },
    },
  }
}
