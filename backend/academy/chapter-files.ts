import type { Db } from '../core/store'
import { type ResourceRecord, shownChaptersOf, studyResources } from './course-records'
import { progressRecords, studyTasks } from './records'

export const filesOf = ({ cover, file, images }: ResourceRecord) =>
  [cover, file, ...images].filter((key) => key !== null)

/** Whether a chapter of one of her tasks shows that file. */
export const isOfHerChapters = (db: Db, accountId: number, key: string) =>
  db(progressRecords)
    .list({ accountId })
    .flatMap(({ taskId }) => db(studyTasks).get(taskId) ?? [])
    .flatMap(({ is_active, course_id }) =>
      is_active && course_id ? shownChaptersOf(db, course_id) : [],
    )
    .flatMap(({ resource_id }) => db(studyResources).get(resource_id ?? 0) ?? [])
    .some((resource) => filesOf(resource).includes(key))
