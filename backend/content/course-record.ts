import type { VideoCourse } from '@/content/courses/video-course'
import { collection, type Row } from '../core/store'

/**
 * Its `cover` and the pictures of its blocks are lasting paths (`publish`); an item's `file_key` is
 * a key of the storage, or the path of a sample. `fileAddress` takes them all.
 */
export interface VideoCourseRecord extends Row, VideoCourse {
  /** None for all cities. */
  city_id: number | null
  /** The nationwide course that this one stands for in its city. */
  copyOf?: number
  created_at: string
  updated_at: string
  /** When it was first published. */
  published_at?: string
}

export const videoCourses = collection<VideoCourseRecord>('video_courses')
