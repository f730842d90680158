import type { ReactNode } from 'react'
import { apiErrorText } from '@/core/api/api'
import { ErrorView, LoadingView } from '@/core/ui/state-views'

type Props<Data> = {
  query: { data: Data | undefined; error: Error | null; refetch: () => unknown }
  /** Stands in for the content until it is there, best in its shape. */
  loading?: ReactNode
  children: (data: Data) => ReactNode
}

/** Content from the backend. What is on screen stays there, also when reading it again fails. */
export function QueryView<Data>({ query, loading = <LoadingView />, children }: Props<Data>) {
  const { data, error, refetch } = query
  if (data !== undefined) return children(data)
  if (error) return <ErrorView text={apiErrorText(error)} onRetry={() => void refetch()} />
  return loading
}
