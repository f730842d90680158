import { useEffect } from 'react'
import { Loading } from '@/console/kit'
import { useSafeRouter } from '@/core/router/safe-router'

/** Stands on the bare "/admin" and "/branch", from which the frame leads on by itself. */
export const ConsoleIndex = () => <Loading />

/** A branch's accounts and rates are parts of its finance page. */
export function ToBranchFinance() {
  const router = useSafeRouter()
  useEffect(() => router.replace('/branch/finance'), [router])
  return null
}
