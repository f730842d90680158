import { api } from '@/core/api/api'

/** One node of the national division tree. */
export type DivisionNode = {
  code: string
  name: string
  /** 1 province, 2 city, 3 district. */
  level?: number
  /** A city of a province's rank: its one city below is only a container for its districts. */
  municipality?: boolean
}

const query = (path: string, name: string, value: string) =>
  `/api/v1/regions${path}?${name}=${encodeURIComponent(value)}`

/** What lies below a division; the provinces below "root". */
export async function fetchDivisions(parent: string): Promise<DivisionNode[]> {
  const answer = await api<DivisionNode[]>(query('', 'parent', parent))
  return Array.isArray(answer) ? answer : []
}

/** From the province down. Servers answer it bare or beside its label. */
export async function fetchDivisionPath(code: string): Promise<DivisionNode[]> {
  const answer = await api<DivisionNode[] | { path?: DivisionNode[] } | null>(
    query('/path', 'code', code),
  )
  const path = Array.isArray(answer) ? answer : answer?.path
  return Array.isArray(path) ? path : []
}
