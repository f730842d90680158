import { collection, type Db, type Row } from '../core/store'

const entries = collection<Row & { title: string; keywords?: string }>('ai_knowledge')

const WORDS =
  '滑倒,晕过去,人没反应了,妈没反应了,爸没反应了,爷没反应了,奶没反应了,伴没反应了,胸口,喘不,噎住,抽搐,没有意识了,没意识了,不省人事,没有心跳,没心跳,口吐白沫,嘴唇发紫,噎到,噎着,大出血,吐血,休克,触电,突然说不出话,药吃多了,吃多了药'

/** A stored platform knew fewer emergencies than a new one: who wrote that somebody choked read nothing of 120. */
export function knowEmergencies(db: Db) {
  for (const { id, keywords = '' } of db(entries).list({ title: '紧急情况处理' })) {
    const all = new Set([...keywords.split(/[,，]/), ...WORDS.split(',')])
    db(entries).update(id, { keywords: [...all].join() })
  }
}
