import { Answer, Refusal } from './answer'
import { DAY } from './clock'
import { hash } from './hash'
import { collection, type Db, type Row } from './store'

/** The answer of a write, kept with its changes in one commit. */
interface KeptAnswer extends Row {
  key: string
  /** The account, or 0 for guests. */
  caller: number
  requestHash: string
  status: number
  body?: unknown
  at: number
}

const keptAnswers = collection<KeptAnswer>('kept_answers', [['key', 'caller']])

const KEPT_MS = DAY

const FIRST_IS_DONE =
  '上一次提交其实已经成功，保存的是当时填写的内容，请先返回查看。这次的内容没有提交，如仍需另外提交，请再点一次'

interface Repeatable {
  key: string
  caller: number
  /** Method, path and content. */
  request: string[]
  now: number
}

/**
 * Handles a write once: its repeat under the same key gets the first answer. What somebody has
 * corrected after a lost answer comes under that key as well, and is refused once the first is done.
 * Kept are neither failures of the server (a repeat tries again) nor answers marked "no-store",
 * which hold secrets.
 */
export function once(db: Db, { key, caller, request, now }: Repeatable, handle: () => Answer) {
  const isOver = ({ at }: KeptAnswer) => at <= now - KEPT_MS
  db(keptAnswers).removeOldest(isOver)
  const requestHash = hash(JSON.stringify(request))
  const first = db(keptAnswers).find({ key, caller }, (kept) => !isOver(kept))
  if (first?.requestHash === requestHash) return new Answer(first.status, first.body)
  if (first && first.status < 400) throw new Refusal(409, 'IDEMPOTENCY_KEY_REUSED', FIRST_IS_DONE)

  const answer = handle()
  const { status, body, headers } = answer
  if (status < 500 && headers['cache-control'] !== 'no-store') {
    if (first) db(keptAnswers).remove(first.id)
    db(keptAnswers).insert({ key, caller, requestHash, status, body, at: now })
  }
  return answer
}
