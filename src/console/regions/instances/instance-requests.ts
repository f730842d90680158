import { queryOptions } from '@tanstack/react-query'
import { path, readList, write } from '@/core/api/request'
import { fetchOrgs, type OrgNode } from '../org-tree/org-requests'

const REGIONS = '/api/v1/admin/regions'

/** An authorised operating point, one per city. */
export type RegionInstance = {
  region_id: number
  region_name: string
  province: string
  /** The city; a municipality has the same name here as in `province`. */
  city: string
  /** The county, which only old instances have: all others are of a whole city. */
  county?: string | null
  /** The company that runs it, or ran it: a city may have had several. */
  operator: string
  /** 1 while the authorisation stands, 0 once it is revoked. */
  is_enable: number
  archived_at?: string | null
  master_count?: number
  master_active?: number
  staff_count?: number
  staff_active?: number
  org_root_id: number
  org_name?: string | null
  allow_local_edit: boolean
  version?: string
}

/** A province of the division library, or what lies below it. */
export type LibraryNode = { code: string; name: string; children?: LibraryNode[] }

/** All that the page shows. `orgs` and `library` serve the editor, which only headquarters has. */
export type InstanceBoard = {
  instances: RegionInstance[]
  orgs: OrgNode[]
  library: LibraryNode[]
}

const fetchInstances = (withArchived = false) =>
  readList<RegionInstance>(REGIONS, {
    query: { includeArchived: withArchived ? 1 : undefined },
  })

export const instanceList = queryOptions({
  queryKey: ['admin', 'region-instances'],
  queryFn: () => fetchInstances(),
})

/** The instances as rows, for the form of one. */
export const instanceRows = queryOptions({
  queryKey: [...instanceList.queryKey, 'rows'],
  queryFn: async () => (await fetchInstances()).map((one) => ({ ...one, id: one.region_id })),
})

export const instanceBoard = (isHq: boolean, withArchived: boolean) =>
  queryOptions({
    queryKey: ['admin', 'region-instances', { isHq, withArchived }],
    queryFn: async (): Promise<InstanceBoard> => {
      const [instances, orgs, library] = await Promise.all([
        fetchInstances(withArchived),
        isHq ? fetchOrgs() : [],
        isHq ? readList<LibraryNode>(`${REGIONS}/divisions`) : [],
      ])
      return { instances, orgs, library }
    },
    // Nothing is kept of the other list: its rows would offer what has been done since.
    gcTime: 0,
  })

export const createInstance = (body: object) =>
  write<{ region_id: number }>(REGIONS, { body, noRetry: true })

export const updateInstance = (id: number, body: object, version?: string) =>
  write(path`${REGIONS}/${id}`, { method: 'PATCH', body, version })

export const setAuthorization = (id: number, action: 'revoke' | 'restore') =>
  write(path`${REGIONS}/${id}/authorization`, { method: 'PUT', body: { action } })

export const restoreArchived = (id: number) => write(path`${REGIONS}/${id}/restore`)
