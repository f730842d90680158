import { useEffect } from 'react'
import { Loading } from '@/console/kit'
import { useSafeRouter } from '@/core/router/safe-router'

/** The page on the bare "/admin" and "/branch", from which the frame leads on by itself. */
export const ConsoleIndex = () => <Loading />

/** Leads on to a branch's finance page, which has its accounts and rates. */
export function ToBranchFinance() {
  const router = useSafeRouter()
  useEffect(() => router.replace('/branch/finance'), [router])
  return null
}
