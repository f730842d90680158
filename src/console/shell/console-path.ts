import { getApiNamespace } from '@/core/api/api'
import type { Path } from '@/core/router/safe-router'

/** The finance pages that a branch has outside its "finance" folder. */
const MOVED = /^\/admin\/finance\/(?=refunds|clearings|employee-settlements)/

/** A page of "/admin" in the console that is open: `router.push(consolePath('/admin/orders'))`. */
export const consolePath = (path: Path) =>
  getApiNamespace() === 'branch'
    ? (path.replace(MOVED, '/admin/').replace(/^\/admin\b/, '/branch') as Path)
    : path
