import type { UseQueryResult } from '@tanstack/react-query'
import type { ReactNode } from 'react'
import { EmptyState, Loaded } from '@/console/kit'
import { asOf } from './hub-formats'

type Props<Data> = {
  query: UseQueryResult<Data>
  /** Draws the source. `asOf` ends the captions. */
  children: (data: Data, asOf: string) => ReactNode
}

/** One of the hub's sources: loading, failed, without anything, or drawn. */
export function Source<Data extends object>({ query, children }: Props<Data>) {
  return (
    <Loaded query={query}>
      {(data) =>
        Object.keys(data).length > 0 ? (
          children(data, asOf(query.dataUpdatedAt))
        ) : (
          <EmptyState icon="chart-line" title="暂无数据" />
        )
      }
    </Loaded>
  )
}
