import type { HotRecommendation, SearchAnswer } from '@/family/search/search-result'
import { cityOfQuery, itemsOnSale } from '../catalog/items'
import type { Area } from '../core/platform'
import { collection, type Db, type Row } from '../core/store'
import { type Offer, offersIn } from './offers'
import { hotWords, isBlocked, normal, seedSearchWords, synonyms } from './search-words'

/** How often a keyword was searched for, found nothing, and led to something that was opened. */
interface KeywordCount extends Row {
  keyword: string
  searches: number
  misses: number
  clicks: number
}

const keywordCounts = collection<KeywordCount>('search_keywords')

const KEYWORD_LENGTH = 50
const SUGGESTIONS = 8
const RECOMMENDATIONS = 6

const GROUP_TITLES = {
  service: '单项服务',
  package: '组合套餐',
  activity: '社区活动',
  festival: '节日关怀',
  consult: '咨询预约',
  mall: '商城商品',
}

/** One search over all that families can order or ask for. */
export const search: Area = {
  name: 'search',
  routes(api) {
    api.get('/api/v1/search/hot-words', 'public', ({ db }) => ({ hotWords: hotWords(db) }))

    api.get('/api/v1/search/suggest', 'public', ({ db, query, now }) => {
      const keyword = keywordOf(query)
      if (!keyword || isBlocked(db, keyword)) return { suggestions: [] }
      const offers = offersIn(db, now, cityOfQuery(db, query)?.id)
      const words = [...hotWords(db), ...matches(db, offers, keyword).map(({ name }) => name)]
      const begins = (word: string) => Number(normal(word).startsWith(keyword))
      const suggestions = [...new Set(words)]
        .filter((word) => readingsOf(db, keyword).some((reading) => normal(word).includes(reading)))
        .sort((a, b) => begins(b) - begins(a))
      return { suggestions: suggestions.slice(0, SUGGESTIONS) }
    })

    api.get('/api/v1/search', 'public', ({ db, query, now }): SearchAnswer => {
      const keyword = keywordOf(query)
      if (!keyword) return { groups: [] }
      if (isBlocked(db, keyword)) return { blocked: true, groups: [] }
      const offers = offersIn(db, now, cityOfQuery(db, query)?.id)
      const found = matches(db, offers, keyword)
      count(db, keyword, { searches: 1, misses: found.length === 0 ? 1 : 0 })
      if (found.length > 0) return { groups: groupsOf(found) }
      const corrected = correctionOf(keyword, [
        ...hotWords(db),
        ...synonyms(db).map(({ to }) => to),
      ])
      const instead = corrected ? matches(db, offers, normal(corrected)) : []
      return instead.length > 0 ? { corrected, groups: groupsOf(instead) } : { groups: [] }
    })

    api.get('/api/v1/search/hot-recs', 'public', ({ db, query }) => ({
      items: itemsOnSale(db, cityOfQuery(db, query)?.id)
        .filter(({ is_hot, biz_form }) => is_hot && biz_form === undefined)
        .sort((a, b) => (a.hot_weight ?? 100) - (b.hot_weight ?? 100))
        .slice(0, RECOMMENDATIONS)
        .map(({ id, name, price }): HotRecommendation => ({ id, name, price })),
    }))

    api.post('/api/v1/search/click', 'public', ({ db, body }) => {
      const keyword = typeof body.keyword === 'string' ? cut(body.keyword) : ''
      if (keyword) count(db, keyword, { clicks: 1 })
    })
  },
  seed: seedSearchWords,
}

const cut = (keyword: string) => normal(keyword.trim().slice(0, KEYWORD_LENGTH))

const keywordOf = (query: URLSearchParams) => cut(query.get('keyword') ?? '')

/** A keyword as it is, and in the words of the catalogue. */
const readingsOf = (db: Db, keyword: string) => [
  keyword,
  ...synonyms(db).flatMap(({ from, to }) =>
    keyword.includes(normal(from)) ? keyword.replaceAll(normal(from), normal(to)) : [],
  ),
]

/** The best first: what is called so, what says so in its summary, what says so anywhere. */
function matches(db: Db, offers: Offer[], keyword: string): Offer[] {
  const readings = readingsOf(db, keyword)
  const tier = ({ name, sub, details }: Offer) => {
    const says = (text?: string | null) => readings.some((one) => normal(text ?? '').includes(one))
    if (readings.includes(normal(name))) return 4
    return says(name) ? 3 : says(sub) ? 2 : says(details) ? 1 : 0
  }
  return offers
    .map((offer) => ({ offer, rank: tier(offer) * 2 + (offer.isHot ? 1 : 0) }))
    .filter(({ rank }) => rank > 1)
    .sort((a, b) => b.rank - a.rank)
    .map(({ offer }) => offer)
}

const groupsOf = (offers: Offer[]) =>
  Object.entries(GROUP_TITLES)
    .map(([type, title]) => ({
      type,
      title,
      items: offers.filter((offer) => offer.type === type).map(({ details: _, ...item }) => item),
    }))
    .filter(({ items }) => items.length > 0)

/** A known word within the keyword, or one that it misses by a single character. */
function correctionOf(keyword: string, words: string[]): string | undefined {
  const slips = (word: string) =>
    word.length !== keyword.length
      ? Number.POSITIVE_INFINITY
      : [...word].filter((character, index) => character !== keyword[index]).length
  return (
    words.find((word) => keyword.includes(normal(word))) ??
    words.find((word) => word.length > 1 && slips(normal(word)) === 1)
  )
}

function count(db: Db, keyword: string, more: Partial<Omit<KeywordCount, 'id' | 'keyword'>>) {
  const known = db(keywordCounts).find({ keyword }) ?? { searches: 0, misses: 0, clicks: 0 }
  const { searches = 0, misses = 0, clicks = 0 } = more
  const counted = {
    keyword,
    searches: known.searches + searches,
    misses: known.misses + misses,
    clicks: known.clicks + clicks,
  }
  if ('id' in known) db(keywordCounts).update(known.id, counted)
  else db(keywordCounts).insert(counted)
}
