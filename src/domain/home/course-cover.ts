import { BASE } from '@/core/api/base'

/** Stands for a course without a picture. */
export const COURSE_COVER = process.env.EXPO_PUBLIC_COURSE_COVER || `${BASE}/sample/course.webp`
