import { useRef } from 'react'
import { View } from 'react-native'
import { apiErrorText } from '@/core/api/api'
import { Button } from './button'
import { Line } from './line'
import { useReveal } from './page'
import { type Keyed, PlainTable, type PlainTableProps } from './plain-table'
import { CARD, Heading } from './section'
import { EmptyState, FailureNotice, Loading, retryOf } from './states'
import type { List } from './use-list'

type Props<Row> = Omit<PlainTableProps<Row>, 'rows'> & {
  list: List<Row>
  /** For a page with more on it than this list. */
  heading?: { title: string; note?: string }
  empty: string
  failure?: string
  /** The pager's own words. Without them it shows only when there is a second page. */
  count?: (total: number) => string
}

/** A list from the backend in a card of its own: loading, failed, empty, or rows with a pager. */
export function Table<Row extends Keyed>(props: Props<Row>) {
  const { list, heading, empty, failure = '加载失败', count, ...table } = props
  const { rows, query, isOutdated } = list
  const card = useRef<View>(null)
  const reveal = useReveal()

  function turnTo(page: number) {
    list.turnTo(page)
    reveal(card.current)
  }

  return (
    <View ref={card} className={CARD}>
      {heading ? (
        <View className="p-4">
          <Heading {...heading} />
        </View>
      ) : null}
      {rows?.length ? (
        <>
          {query.error ? (
            <View className="p-2">
              <FailureNotice query={query} title={failure} />
            </View>
          ) : null}
          <View aria-busy={isOutdated} className={isOutdated ? 'opacity-50' : ''}>
            <PlainTable rows={rows} {...table} />
          </View>
          {count || list.pages > 1 ? (
            <Pagination {...list} turnTo={turnTo} text={count?.(list.total)} />
          ) : null}
        </>
      ) : query.error ? (
        <EmptyState
          failed
          title={failure}
          description={apiErrorText(query.error)}
          actions={[retryOf(query)]}
        />
      ) : isOutdated ? (
        <Loading />
      ) : (
        <EmptyState title={empty} />
      )}
    </View>
  )
}

type PaginationProps = Pick<List<unknown>, 'page' | 'pages' | 'turnTo'> & { text?: string }

/** Stays in sight at the foot of the window. A second press while a page loads asks for the same. */
function Pagination({ page, pages, turnTo, text }: PaginationProps) {
  return (
    <View className="flex-row items-center gap-3 rounded-b-lg border-t border-line bg-surface px-4 py-2 web:sticky web:bottom-0">
      <View className="flex-1">{text ? <Line tone="muted">{text}</Line> : null}</View>
      <Button label="上一页" disabled={page <= 1} onPress={() => turnTo(page - 1)} />
      <Line>
        {page} / {pages}
      </Line>
      <Button label="下一页" disabled={page >= pages} onPress={() => turnTo(page + 1)} />
    </View>
  )
}
