import { collection, type Db, type Row } from '../core/store'

const TEXTS = ['title', 'subtitle', 'keywords', 'content'] as const
type Texts = { [Name in (typeof TEXTS)[number]]?: string }

interface Entry extends Row, Texts {
  source_type: string
  source_id?: number
  status: string
  category?: string
  updated_at: string
  isEdited?: boolean
  edited?: string[]
}

interface Faq extends Row {
  question: string
  answer: string
  enabled: boolean
}

/** A service, a product, an article, a business that is only advised on, or an agreement. */
interface Source extends Row {
  name?: string
  title?: string
  subtitle?: string
  sub_type?: string
  summary?: string
  description?: string
  item_meta?: { description?: string }
}

const entries = collection<Entry>('ai_knowledge')
const faqs = collection<Faq>('ai_faq')
const pool = collection<Row & { answer?: string; faqId?: number; title?: string }>('ai_unanswered')
const versions = collection<Row & { agreementId: number; content: string }>('agreement_versions', [
  'agreementId',
])

const SOURCES: Record<string, string> = {
  catalog: 'catalog_items',
  housekeeping: 'catalog_items',
  mall: 'mall_products',
  article: 'articles',
  consult_biz: 'consult_businesses',
  policy: 'agreements',
}

/**
 * One text that staff had changed kept all four of an entry from the business's record: from here on only
 * those that the record does not say are theirs. Most FAQs had no entry in the knowledge base. And an FAQ
 * answered the question that it was written for also when it had been given another one: which it asked then
 * is known only of those whose answer is still the same.
 */
export function untieAssistant(db: Db) {
  for (const entry of db(entries).list({ isEdited: true })) {
    const said = textsOf(db, entry)
    const edited = TEXTS.filter((name) => entry[name] && !said.includes(entry[name]))
    db(entries).update(entry.id, { edited, isEdited: undefined })
  }
  for (const { id, keywords = '', content } of db(entries).list({ title: '紧急情况处理' })) {
    const [before, now] = CALL_120
    const said = content === before ? { content: now } : {}
    db(entries).update(id, { ...said, keywords: keywords + MORE_EMERGENCIES })
  }
  for (const { id, question: title, answer: content, enabled } of db(faqs).list()) {
    const key = { source_type: 'faq', source_id: id }
    if (db(entries).find(key)) continue
    const status = enabled ? 'on' : 'off'
    db(entries).insert({ ...key, title, content, keywords: '', status, updated_at: '' })
  }
  for (const { id, answer, faqId = 0 } of db(pool).list({ title: undefined })) {
    const faq = db(faqs).get(faqId)
    if (faq && faq.answer === answer) db(pool).update(id, { title: faq.question })
  }
}

/** Of a stroke, of poison and of who wants to die the assistant knew nothing. */
const MORE_EMERGENCIES =
  ',昏倒,昏过去,失去意识,突发心梗,心梗发作,没有呼吸了,没呼吸了,突然说话不清,突然口齿不清,突然不会说话,嘴歪,脸歪,嘴角歪,突然动不了,突然不能动,突然中风,是不是中风,是不是脑梗,流血不止,血止不住,止不住血,吃错药,吃错了药,药都吃了,药吞了,安眠药吃了,误服了,误吞,农药,中毒,不想活了,活不下去,想死,自杀,轻生'
const CALL_120 = [
  '如果老人意识不清、胸痛、呼吸困难或摔倒后无法起身，请立即拨打 120，不要随意搬动老人。之后再联系我们处理订单。',
  '如果老人意识不清、胸痛、呼吸困难、摔倒后无法起身，或者突然说话不清、嘴歪、手脚无力，请立即拨打 120，不要随意搬动老人。吃错了药或有轻生的念头，也请先拨打 120，身边不要离人。之后再联系我们处理订单。',
] as const

const ADVISED = '平台提供这项业务的咨询与对接，可点下方「转人工」了解详情。'

function textsOf(db: Db, { source_type, source_id = 0, category }: Entry) {
  const source = db(collection<Source>(SOURCES[source_type] ?? '')).get(source_id)
  if (!source) return []
  const { name, title, subtitle, sub_type, summary, description, item_meta } = source
  const excerpts = db(versions)
    .list({ agreementId: source_type === 'policy' ? source_id : 0 })
    .flatMap(({ content }) =>
      ['登录页', '下单页'].map(
        (place) => `《${name}》节选：${content.slice(0, 200)}……全文可在${place}点开阅读。`,
      ),
    )
  const keywords = [name, sub_type].filter(Boolean).join(',')
  const texts = [name, title, subtitle, summary, description, item_meta?.description, keywords]
  return [...texts, ...excerpts, category, ADVISED]
}
