import { BASE } from '@/core/api/base'

/** The picture of a course that has none of its own. */
export const COURSE_COVER = process.env.EXPO_PUBLIC_COURSE_COVER || `${BASE}/sample/course.webp`
