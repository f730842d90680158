import type { Scene } from '../core/levers'
import type { Db } from '../core/store'
import { tell } from '../notices/notices'
import { type ProgressRecord, progressRecords, studyTasks, type TaskRecord } from './records'

/** The titles of the tasks because of which she takes no orders. */
export const freezingTasks = (db: Db, accountId: number) =>
  db(progressRecords)
    .list({ accountId, frozen: true })
    .flatMap(({ taskId }) => db(studyTasks).get(taskId)?.title ?? [])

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
