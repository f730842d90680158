import type { Account } from '../core/auth'
import type { Db } from '../core/store'
import { type Content, type ContentComment, contentComments, isShownTo } from './interactions'

export const repliesTo = (db: Db, root_id: number, reader?: Account) =>
  db(contentComments).list({ root_id }, (reply) => isShownTo(reply, reader))

/**
 * The top-level comments of one reader's list. One that the reader does not get stays, without its
 * text, for the sake of its replies.
 */
export const threadOf = (db: Db, content: Content, reader?: Account) => ({
  where: { ...content, root_id: 0 },
  fits: (comment: Readonly<ContentComment>) =>
    isShownTo(comment, reader) || repliesTo(db, comment.id, reader).length > 0,
})

/** The page compares it with the length of its list, to know whether there is more. */
export function commentTotal(db: Db, content: Content, reader?: Account) {
  const { where, fits } = threadOf(db, content, reader)
  return db(contentComments).count(where, fits)
}
