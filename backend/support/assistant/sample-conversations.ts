import { accounts } from '../../core/auth'
import { DAY, HOUR, MINUTE } from '../../core/clock'
import type { Db } from '../../core/store'
import { answerQuestion, knownTo } from './answering'
import { beginConversation } from './conversations'

const FAMILY = { side: 'family', phone: '13800000051' } as const
const CAREGIVER = { side: 'caregiver', phone: '13800000103' } as const

/** The conversations of a week, one a day and the oldest first. */
const WEEK = [
  { ...FAMILY, scene: 'service', questions: ['上门助浴怎么收费', '护理员都有资质吗？'] },
  { ...CAREGIVER, scene: 'support', questions: ['报酬怎么结算？'] },
  { ...FAMILY, scene: 'chat', questions: ['家里养了狗要紧吗'] },
  { ...CAREGIVER, scene: 'support', questions: ['培训考试怎么参加？', '工牌丢了找谁补'] },
  { ...FAMILY, scene: 'order', questions: ['如何修改预约时间？'] },
  { ...CAREGIVER, scene: 'order', questions: ['路上堵车要迟到了'] },
  { ...FAMILY, scene: 'support', questions: ['怎么联系护理员？', '家里养了狗要紧吗'] },
] as const

export function seedConversations(db: Db, { now }: { now: number }) {
  // Looked up once for each of the two: every store begins with this.
  const known = new Map<string, ReturnType<typeof knownTo>>()
  for (const [day, { side, phone, scene, questions }] of WEEK.entries()) {
    const caller = db(accounts).find({ phone, role: side })
    if (!caller) continue
    const told = known.get(phone) ?? knownTo({ db, now }, caller)
    known.set(phone, told)
    const start = now - (WEEK.length - 1 - day) * DAY - HOUR
    const conversationId = beginConversation(db, caller, scene, start).id
    for (const [at, question] of questions.entries()) {
      const asked = { caller, conversationId, side, scene, question }
      answerQuestion({ db, now: start + at * MINUTE }, asked, told)
    }
  }
}
