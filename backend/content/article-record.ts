import type { Scene } from '../core/levers'
import { collection, type Row } from '../core/store'
import { hasLeft, type Scoped } from './content-scope'
import type { Content } from './interactions'

export interface ArticleRecord extends Scoped {
  title: string
  subtitle: string
  summary: string
  /** A lasting path or a web address, as are the pictures of the body; "" for none. */
  cover_url: string
  category: string
  body: string
  author: string
  /** A deleted one stays for the favourites, comments and history that name it. */
  status: 'draft' | 'published' | 'offline' | 'deleted'
  is_original: boolean
  sort_weight: number
  /** "YYYY-MM-DD HH:mm" in China, of one that is published for a later time. */
  publish_at: string | null
  /** Reads of the time before each was recorded. */
  earlier_reads: number
  created_at: string
  updated_at: string
}

export const articles = collection<ArticleRecord>('articles')

export const asContent = ({ id }: Row): Content => ({ content_type: 'article', content_id: id })

/** Whether readers get an article by now. */
export const isLive = ({ status, publish_at }: Readonly<ArticleRecord>, now: number) =>
  status === 'published' &&
  (!publish_at || Date.parse(`${publish_at.replace(' ', 'T')}:00+08:00`) <= now)

/** Whether whoever has kept an article, or has its link, still gets it: in every city. */
export const isReadable = ({ db, now }: Scene, article: Readonly<ArticleRecord>) =>
  isLive(article, now) && !hasLeft(db, article)
