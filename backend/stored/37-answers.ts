import { collection, type Db, type Row } from '../core/store'

const faqs = collection<Row & { question: string; answer: string }>('ai_faq')
const pool = collection<Row & { answer?: string; faqId?: number; title?: string }>('ai_unanswered')

/**
 * A question knew its FAQ by the title alone: another one under that title answered it, too. Its own is
 * the one that still says what staff wrote for it; where none does, the newest answered.
 */
export function linkAnswers(db: Db) {
  for (const { id, answer, faqId = 0, title } of db(pool).list()) {
    if (!title || db(faqs).get(faqId)?.question === title) continue
    const faq = db(faqs).last({ question: title, answer }) ?? db(faqs).last({ question: title })
    db(pool).update(id, { faqId: faq?.id })
  }
}
