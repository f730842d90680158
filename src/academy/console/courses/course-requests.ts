import { queryOptions } from '@tanstack/react-query'
import { path, read, readListed, write } from '@/core/api/request'
import type { courseBody } from './course-rules'
import type { Course, CourseDetail } from './course-types'

const COURSES = '/api/v1/admin/courses'
const one = (id: number) => path`${COURSES}/${id}`

type Filters = { keyword: string; status: string; category_id: number | '' }

export const courseList = ({ keyword, status, category_id }: Filters) =>
  queryOptions({
    queryKey: ['academy-courses', keyword, status, category_id],
    queryFn: () =>
      readListed<{ list?: Course[] }>(COURSES, { query: { keyword, status, category_id } }),
  })

export const courseToEdit = (id = 0) =>
  queryOptions({
    queryKey: ['academy-course', id],
    queryFn: () => read<CourseDetail>(one(id), { needs: 'title' }),
  })

export const saveCourse = (
  id: number | undefined,
  body: ReturnType<typeof courseBody>,
  version?: string,
) => write(id ? one(id) : COURSES, { method: id ? 'PUT' : 'POST', body, version, creates: !id })

export const togglePublish = ({ id, title, status }: Course) =>
  write(one(id), {
    method: 'PUT',
    body: { title, status: status === 'published' ? 'draft' : 'published' },
  })

export const removeCourse = ({ id }: Course) => write(one(id), { method: 'DELETE' })
