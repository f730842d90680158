import { queryOptions, useQuery } from '@tanstack/react-query'
import { BASE } from '@/core/api/api'
import { safeObject } from '@/core/format/safe'
import { IN_EVERY_SCOPE } from '@/core/query/use-cache-per-login'
import { Text } from '@/core/ui/text'
import { SidebarControl } from './sidebar-parts'

/** The version of the build, from a file beside the page: it is asked for without a token. */
const buildInfo = queryOptions({
  queryKey: ['console', 'build-info'],
  async queryFn() {
    const answer = await fetch(`${BASE}/build-info.json`, { cache: 'no-store' })
    const { buildId } = safeObject(answer.ok && (await answer.json()))
    if (typeof buildId !== 'string' || !buildId) throw new Error('The build has no id')
    return { buildId }
  },
  meta: IN_EVERY_SCOPE,
  staleTime: 'static',
  gcTime: Number.POSITIVE_INFINITY,
})

export function BuildVersionText() {
  const { data, refetch } = useQuery(buildInfo)
  const words = (
    <Text
      selectable={!!data}
      numberOfLines={1}
      className="text-center text-small leading-6 text-white/75"
    >
      {data ? `版本 ${data.buildId}` : '版本未知 · 点击重试'}
    </Text>
  )
  return data ? (
    words
  ) : (
    <SidebarControl accessibilityHint="版本信息" onPress={() => refetch()}>
      {words}
    </SidebarControl>
  )
}
