import { collection, type Db, type Row } from '../core/store'

const entries = collection<Row & { title: string; keywords?: string }>('ai_knowledge')

const WORDS =
  '敌敌畏,百草枯,敌百虫,草甘膦,除草剂,杀虫剂,毒鼠强,老鼠药,误喝,误食,喝了消毒,喝了洁厕,喝了84,当水喝了,当饮料喝了,液喝了,消毒水喝了,灵喝了,精喝了,84喝了,喝了洗,喝了酒精,喝了一口,喝了半瓶'

/** Of poisons the words of an emergency named none but medicines: who wrote of one read of what is on sale. */
export function knowPoisons(db: Db) {
  for (const { id, keywords = '' } of db(entries).list({ title: '紧急情况处理' })) {
    const all = new Set([...keywords.split(/[,，]/), ...WORDS.split(',')])
    db(entries).update(id, { keywords: [...all].join() })
  }
}
