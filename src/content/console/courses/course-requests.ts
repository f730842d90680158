import { queryOptions } from '@tanstack/react-query'
import { type Listed, orAll, type Paging } from '@/console/kit'
import { path, read, write } from '@/core/api/request'
import type { StoredVideoCourse, VideoCourse, VideoCourseRow } from '../../courses/video-course'

const COURSES = '/api/v1/admin/videos'
const courseAt = (id: number) => path`/api/v1/admin/videos/${id}`

export const courseList = (asked: { status: string; keyword: string } & Paging) =>
  queryOptions({
    queryKey: ['console-courses', asked],
    queryFn: async () => {
      const { page, pageSize, status, keyword } = asked
      const query = { page, pageSize, status: orAll(status), keyword }
      return (await read<{ data: Listed<VideoCourseRow> }>(COURSES, { query, needs: 'data' })).data
    },
  })

export const readCourse = async (id: number) =>
  (await read<{ data: StoredVideoCourse }>(courseAt(id), { needs: 'data' })).data

export const saveCourse = (id: number | undefined, body: VideoCourse) =>
  id === undefined ? write(COURSES, { body }) : write(courseAt(id), { method: 'PUT', body })

export const deleteCourse = ({ id }: VideoCourseRow) => write(courseAt(id), { method: 'DELETE' })
