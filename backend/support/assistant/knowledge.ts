import { categories, itemsOnSale } from '../../catalog/items'
import { localTime } from '../../core/clock'
import type { Area } from '../../core/platform'
import { among, collection, type Db, type Row } from '../../core/store'
import { PARTIES } from '../call-parties'
import { SAMPLE_FAQ, SAMPLE_HOUSEKEEPING_QUESTIONS, SAMPLE_POLICIES } from './sample-knowledge'

export type Audience = 'family' | 'caregiver'

export interface FaqEntry extends Row {
  question: string
  answer: string
  audience: Audience | 'both'
  enabled: boolean
  sort: number
}

export interface KnowledgeEntry extends Row {
  title: string
  subtitle?: string
  /** Separated by commas. */
  keywords: string
  content: string
  /** "catalog", "housekeeping", "mall", "policy" and others. */
  source_type: string
  source_id?: number
  /** Its page in the family's app. */
  source_url?: string
  status: 'on' | 'off'
  price?: number
  updated_at: string
}

/** A question that customer service still has to write an answer for. */
interface UnansweredQuestion extends Row {
  question: string
  count: number
  reason: 'fallback' | 'unsatisfied'
  status: 'pending' | 'answered' | 'ignored'
  lastSeen: string
}

const faqEntries = collection<FaqEntry>('ai_faq')
export const knowledgeEntries = collection<KnowledgeEntry>('ai_knowledge')
const unanswered = collection<UnansweredQuestion>('ai_unanswered', ['question'])
const quickQuestions = collection<Row & { scene: string; questions: string[] }>('quick_questions')

export const faqFor = (db: Db, audience: Audience) =>
  db(faqEntries)
    .list({ enabled: true, audience: among([audience, 'both']) })
    .sort((a, b) => a.sort - b.sort)

export const entryOf = (db: Db, type: unknown, id: unknown) =>
  db(knowledgeEntries).find({ status: 'on', source_type: String(type), source_id: Number(id) })

export function keepUnanswered(
  db: Db,
  asked: string,
  reason: UnansweredQuestion['reason'],
  now: number,
) {
  const question = asked.slice(0, 200)
  const known = db(unanswered).find({ question })
  const seen = { reason, count: (known?.count ?? 0) + 1, lastSeen: localTime(now) }
  if (known) db(unanswered).update(known.id, seen)
  else db(unanswered).insert({ question, status: 'pending', ...seen })
}

/** What the assistant knows, and the questions that it suggests. */
export const aiKnowledge: Area = {
  name: 'ai-knowledge',
  routes(api) {
    api.get('/api/v1/ai/faq-questions', PARTIES, ({ db, caller }) => ({
      questions: faqFor(db, caller.role as Audience).map(({ question }) => question),
    }))

    api.get('/api/v1/ai/quick-questions', 'public', ({ db, query }) => {
      const { title } = entryOf(db, query.get('contextType'), query.get('contextId')) ?? {}
      return { questions: title ? [`${title}包含什么？`, `${title}多少钱？`] : [] }
    })

    api.get('/api/v1/support/quick-questions', 'public', ({ db, query }) => ({
      questions: db(quickQuestions).find({ scene: query.get('scene') ?? '' })?.questions ?? [],
    }))
  },

  seedsAfter: ['catalog'],
  seed(db, { now }) {
    for (const [sort, entry] of SAMPLE_FAQ.entries()) {
      db(faqEntries).insert({ ...entry, enabled: true, sort })
    }
    db(quickQuestions).insert({ scene: 'housekeeping', questions: SAMPLE_HOUSEKEEPING_QUESTIONS })
    const common = { status: 'on', updated_at: localTime(now) } as const
    for (const entry of SAMPLE_POLICIES) {
      db(knowledgeEntries).insert({ ...entry, ...common, source_type: 'policy' })
    }
    for (const item of itemsOnSale(db)) {
      const page = item.biz_form === 'activity' ? 'activity' : 'booking'
      const isOnOffer = item.biz_form !== 'consult' && item.biz_group !== 'consult'
      db(knowledgeEntries).insert({
        ...common,
        title: item.name,
        subtitle: db(categories).get(item.category_id)?.name,
        keywords: [item.name, item.sub_type].filter(Boolean).join(','),
        content: item.item_meta?.description || item.description || '',
        source_type: 'catalog',
        source_id: item.id,
        ...(isOnOffer && { price: item.price, source_url: `/family/${page}?itemId=${item.id}` }),
      })
    }
  },
}
