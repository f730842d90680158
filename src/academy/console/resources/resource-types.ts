export type ResourceType = 'video' | 'article' | 'pdf'

export interface StudyResource {
  id: number
  version?: string
  title: string
  type: ResourceType
  category_id: number | null
  knowledge_tags?: string[]
  cover_url: string | null
  file_url: string | null
  transcoded_url: string | null
  content: string | null
  images?: string[]
  /** In seconds. */
  duration: number | null
  no_seek: boolean
  is_published: boolean
  transcode_status: 'none' | 'pending' | 'done' | 'failed'
}

/** A file is named by its key, or by the address with which it came. */
export interface ResourceBody {
  title: string
  type: ResourceType
  category_id: number | null
  knowledge_tags: string[]
  cover_key: string | null
  file_key: string | null
  content: string | null
  images: string[]
  duration: number | null
  no_seek: boolean
  is_published: boolean
}
