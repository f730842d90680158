import { agreementRecords, publishedOf } from '../../auth/agreement-records'
import { HOUSEKEEPING_BLOCK } from '../../catalog/biz-blocks'
import { businesses } from '../../catalog/consult-businesses'
import { catalogCategories, itemsOnSale } from '../../catalog/items'
import { articles, isLive } from '../../content/article-record'
import { localTime } from '../../core/clock'
import type { Scene } from '../../core/levers'
import { pick } from '../../core/pick'
import { listedPrice, productsOnSale } from '../../mall/sale'
import { type KnowledgeEntry, knowledgeEntries } from './knowledge'

const TEXTS = ['title', 'subtitle', 'keywords', 'content'] as const
const FACTS = ['price', 'cert_type', 'category', 'source_url'] as const

type Source = Pick<
  KnowledgeEntry,
  (typeof TEXTS)[number] | (typeof FACTS)[number] | 'source_type' | 'source_id'
>

const keyOf = ({ source_type, source_id }: Source) => `${source_type}-${source_id}`

/** Brings the entries in line with what is offered now. It only reads the business's records. */
export function rebuildKnowledge({ db, now }: Scene) {
  const entries = db(knowledgeEntries)
  const synced = entries.list(({ source_type, source_id }) => !!source_id && source_type !== 'faq')
  const left = new Map(synced.map((entry) => [keyOf(entry), entry]))
  const stamp = { updated_at: localTime(now), updated_by: '系统同步' }
  let indexed = 0
  let skipped = 0

  for (const source of sourcesOf({ db, now })) {
    const old = left.get(keyOf(source))
    left.delete(keyOf(source))
    // A price is never the staff's to keep.
    const fields = old?.isEdited ? FACTS : [...TEXTS, ...FACTS]
    if (old && !old.isWithdrawn && fields.every((name) => old[name] === source[name])) {
      skipped++
      continue
    }
    indexed++
    if (!old) entries.insert({ ...source, ...stamp, status: 'on' })
    else {
      entries.update(old.id, {
        ...Object.fromEntries(fields.map((name) => [name, source[name]])),
        ...stamp,
        status: old.isWithdrawn ? 'on' : old.status,
        isWithdrawn: undefined,
      })
    }
  }
  for (const { id, status } of left.values()) {
    if (status !== 'on') continue
    entries.update(id, { ...stamp, status: 'off', isWithdrawn: true })
    indexed++
  }
  return { indexed, skipped, errors: [] }
}

function sourcesOf({ db, now }: Scene): Source[] {
  const services = itemsOnSale(db).map((item): Source => {
    const isHousekeeping = item.biz_block === HOUSEKEEPING_BLOCK
    const page = isHousekeeping ? 'hk-item' : item.biz_form === 'activity' ? 'activity' : 'booking'
    const isOnOffer = item.biz_form !== 'consult' && item.biz_group !== 'consult'
    const category = db(catalogCategories).get(item.category_id)?.name
    return {
      source_type: isHousekeeping ? 'housekeeping' : 'catalog',
      source_id: item.id,
      title: item.name,
      subtitle: category,
      category,
      cert_type: item.required_cert || undefined,
      keywords: [item.name, item.sub_type].filter(Boolean).join(','),
      content: item.item_meta?.description || item.description || '',
      ...(isOnOffer && { price: item.price, source_url: `/family/${page}?itemId=${item.id}` }),
    }
  })
  const goods = productsOnSale(db, { now }).map((product) => ({
    ...pick(product, ['subtitle', 'category']),
    source_type: 'mall',
    source_id: product.id,
    title: product.name,
    keywords: product.name,
    content: product.description,
    price: Number.isFinite(listedPrice(product)) ? listedPrice(product) : undefined,
    source_url: `/family/mall-product?id=${product.id}`,
  }))
  // The knowledge is one set for all cities.
  const readings = db(articles)
    .list((article) => article.city_id === null && isLive(article, now))
    .map((article) => ({
      ...pick(article, ['title', 'subtitle', 'category']),
      source_type: 'article',
      source_id: article.id,
      keywords: article.title,
      content: article.summary,
      source_url: `/family/article?id=${article.id}`,
    }))
  const referrals = db(businesses)
    .list({ enabled: true })
    .map(({ id, title }) => ({
      source_type: 'consult_biz',
      source_id: id,
      title,
      keywords: title,
      content: '平台提供这项业务的咨询与对接，可点下方「转人工」了解详情。',
    }))
  const agreements = db(agreementRecords)
    .list()
    .flatMap((agreement) => {
      const text = publishedOf(db, agreement)?.content
      if (!text) return []
      const { id: source_id, name } = agreement
      const content = `《${name}》节选：${text.slice(0, 200)}……完整内容请在协议页面查看。`
      return { source_type: 'policy', source_id, title: name, keywords: name, content }
    })
  return [...services, ...goods, ...readings, ...referrals, ...agreements]
}
