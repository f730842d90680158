import { collection, type Db, type Row } from '../core/store'

const faqs = collection<Row & { question: string }>('ai_faq')
const pool = collection<Row & { faqId?: number; title?: string }>('ai_unanswered')

/** A question knew its FAQ by the title alone: another one under that title answered it, too. */
export function linkAnswers(db: Db) {
  for (const { id, faqId = 0, title } of db(pool).list()) {
    if (!title || db(faqs).get(faqId)?.question === title) continue
    db(pool).update(id, { faqId: db(faqs).list({ question: title }).at(-1)?.id })
  }
}
