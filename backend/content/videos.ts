import type { Area } from '../core/platform'
import { videoCourses } from './course-record'

/** Courses that families can watch. None are on offer yet. */
export const videos: Area = {
  name: 'videos',
  routes(api) {
    api.get('/api/v1/family/videos', 'family', ({ db, query }) => {
      const limit = Number(query.get('limit')) || undefined
      return { data: { list: db(videoCourses).list().slice(0, limit) } }
    })
  },
}
