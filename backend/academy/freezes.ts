import type { Db } from '../core/store'
import { progressRecords, studyTasks } from './records'

/** The titles of the tasks because of which she takes no orders. */
export const freezingTasks = (db: Db, accountId: number) =>
  db(progressRecords)
    .list({ accountId, frozen: true })
    .flatMap(({ taskId }) => db(studyTasks).get(taskId)?.title ?? [])
