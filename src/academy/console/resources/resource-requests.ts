import { queryOptions } from '@tanstack/react-query'
import { path, readListed, write } from '@/core/api/request'
import type { ResourceBody, StudyResource } from './resource-types'

const LIBRARY = '/api/v1/admin/resource-library'
const one = (id: number) => path`${LIBRARY}/${id}`

const TRANSCODE_POLL_MS = 5000

export type ResourceFilters = { type: string; category_id?: number | ''; keyword?: string }

export const resourceList = ({ type, category_id, keyword }: ResourceFilters) =>
  queryOptions({
    queryKey: ['academy-resources', type, category_id, keyword],
    queryFn: () =>
      readListed<{ list?: StudyResource[] }>(LIBRARY, { query: { type, category_id, keyword } }),
  })

/** `resourceList`, read again for as long as one of its videos is being transcoded. */
export const watchedResourceList = (filters: ResourceFilters) =>
  queryOptions({
    ...resourceList(filters),
    refetchInterval: ({ state }) =>
      state.data?.list?.some((resource) => resource.transcode_status === 'pending')
        ? TRANSCODE_POLL_MS
        : false,
  })

export const saveResource = (id: number | undefined, body: ResourceBody, version?: string) =>
  write(id ? one(id) : LIBRARY, { method: id ? 'PUT' : 'POST', body, version, creates: !id })

export const deleteResource = ({ id }: StudyResource) => write(one(id), { method: 'DELETE' })
