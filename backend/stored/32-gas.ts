import { collection, type Db, type Row } from '../core/store'

const entries = collection<Row & { title: string; keywords?: string }>('ai_knowledge')

const WORDS = ['出冷汗', '煤气味', '煤气泄漏']

/** Who wrote of low blood sugar or of gas did not read of 120. */
export function knowGas(db: Db) {
  for (const { id, keywords = '' } of db(entries).list({ title: '紧急情况处理' })) {
    const all = new Set([...keywords.split(/[,，]/), ...WORDS])
    db(entries).update(id, { keywords: [...all].join() })
  }
}
