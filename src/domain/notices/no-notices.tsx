import { EmptyView, ErrorView, SkeletonCards } from '@/core/ui/state-views'

type Props = { query: { isPending: boolean; isError: boolean; refetch: () => unknown } }

/** Stands in a list of notices that has none to show. */
export function NoNotices({ query: { isPending, isError, refetch } }: Props) {
  if (isPending) return <SkeletonCards />
  if (!isError) return <EmptyView icon="bell-slash" text="暂无通知" />
  return (
    <ErrorView text="消息加载失败，请稍后重试" retryLabel="重试" onRetry={() => void refetch()} />
  )
}
