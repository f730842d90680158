import type { VideoCourse } from '@/content/courses/video-course'
import { collection } from '../core/store'
import type { Scoped } from './content-scope'

/**
 * Its `cover` and the pictures of its blocks are lasting paths (`publish`); an item's `file_key` is
 * a key of the storage, or the path of a sample. `fileAddress` takes them all.
 */
export interface VideoCourseRecord extends Scoped, VideoCourse {
  created_at: string
  updated_at: string
  /** When it was first published. */
  published_at?: string
}

export const videoCourses = collection<VideoCourseRecord>('video_courses')
