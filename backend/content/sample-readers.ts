import { accounts } from '../core/auth'
import { DAY, HOUR } from '../core/clock'
import type { Scene } from '../core/levers'
import { cityOfFamily } from '../users/family-city'
import { articles, asContent, isLive } from './article-record'
import { courseContent } from './course-reactions'
import { videoCourses } from './course-record'
import { browseHistory, noteOpened, recordInteraction } from './interactions'

/** What the families that have read nothing yet have opened, liked and passed on since. */
export function addReaders({ db, now }: Scene) {
  const offered = [
    ...db(articles)
      .list((one) => isLive(one, now))
      .map((one) => ({ ...one, content: asContent(one) })),
    ...db(videoCourses)
      .list(({ status }) => status === 'published')
      .map((one) => ({ ...one, content: courseContent(one.id) })),
  ]
  const readers = db(accounts).list(
    { role: 'family' },
    ({ id }) => !db(browseHistory).count({ accountId: id }),
  )
  for (const caller of readers) {
    const home = cityOfFamily(db, caller.id).city_id
    for (const { id, title, city_id, content } of offered) {
      // From the keenest of twenty readers to those whom it does not interest.
      const place = (caller.id * 7 + id * 11) % 20
      if (place >= 14 || (city_id !== null && city_id !== home)) continue
      const daysAgo = (caller.id * 5 + id * 3) % 28
      const visit = { db, caller, now: now - daysAgo * DAY - place * HOUR }
      noteOpened(visit, content, title)
      if (place < 11) recordInteraction(visit, content, 'read')
      if (place < 6) recordInteraction(visit, content, 'like')
      if (place < 3) recordInteraction(visit, content, 'favorite')
      if (place === 4) recordInteraction(visit, content, 'share')
    }
  }
}
