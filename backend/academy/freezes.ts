import { accounts } from '../core/auth'
import type { Scene } from '../core/levers'
import type { Db } from '../core/store'
import { tell } from '../notices/notices'
import { hasAttemptsLeft, isEmpty, paperOf, progressOf } from './progress'
import { type ProgressRecord, progressRecords, studyTasks, type TaskRecord } from './records'

/** What follows for her: she studies, waits until staff free her, or has to ask them. */
type Step = 'study' | 'wait' | 'ask'

export function stepOf(db: Db, task: TaskRecord, record: ProgressRecord): Step {
  if (progressOf(db, task, record).finished) return 'wait'
  const paper = paperOf(db, task)
  const canFinish = paper
    ? record.openAttempt || hasAttemptsLeft(paper, record)
    : !isEmpty(db, task)
  return canFinish ? 'study' : 'ask'
}

/** The tasks because of which she takes no orders; first those that she can finish. */
export const freezesOf = (db: Db, accountId: number) =>
  db(progressRecords)
    .list({ accountId, frozen: true })
    .flatMap((record) => {
      const task = db(studyTasks).get(record.taskId)
      if (!task) return []
      return { cause: `未按要求完成学习任务「${task.title}」`, step: stepOf(db, task, record) }
    })
    .sort((a, b) => Number(b.step === 'study') - Number(a.step === 'study'))

/** Those who have made up what had frozen them, and wait to be freed. */
export const waitingToBeFreed = (db: Db) =>
  db(progressRecords)
    .list({ frozen: true })
    .flatMap((record) => {
      const task = db(studyTasks).get(record.taskId)
      const account = db(accounts).get(record.accountId)
      if (!task || !account || account.deletedAt || stepOf(db, task, record) !== 'wait') return []
      const since = record.finishedAt ?? record.startedAt ?? 0
      return { account, title: task.title, id: record.id, since }
    })

/** Lets those take orders again whom a task has frozen, and tells how many. */
export function liftFreezes({ db, now }: Scene, { title }: TaskRecord, members: ProgressRecord[]) {
  const frozen = members.filter((record) => record.frozen)
  const content = `因学习任务「${title}」产生的接单冻结已解除。`
  for (const { id, accountId } of frozen) {
    db(progressRecords).update(id, { frozen: false })
    tell(db, accountId, { type: 'system', topic: 'study', title: '学习冻结已解除', content }, now)
  }
  return frozen.length
}
