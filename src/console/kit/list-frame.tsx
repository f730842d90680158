import { type ReactNode, useRef } from 'react'
import { View } from 'react-native'
import { apiErrorText } from '@/core/api/api'
import type { IconName } from '@/core/ui/icon/glyphs'
import { type Action, Button, Buttons, type Maybe } from './button'
import { Line } from './line'
import { useReveal } from './page'
import { CARD, Heading } from './section'
import { EmptyState, FailureNotice, Loading, retryOf } from './states'
import type { List } from './use-list'

export type ListFrameProps<Row> = {
  list: List<Row>
  /** For a page with more on it than this list. */
  heading?: { title: string; note?: string; icon?: IconName; actions?: Maybe<Action>[] }
  /** Stands between the heading and the rows: a `BatchBar`, or a line of sums. */
  toolbar?: ReactNode
  empty: string
  /** A quieter line under `empty`. */
  emptyHint?: string
  emptyIcon?: IconName
  /** A button under `empty`. */
  emptyAction?: Maybe<Action>
  failure?: string
  /** The words beside the spinner of the first read. */
  loading?: string
  /** The pager's own words. Without them it shows only when there is a second page. */
  count?: (total: number) => string
  /** The same, for words that go on from its page numbers: "1 / 3（共 41 条）". */
  afterPages?: (total: number) => string
  /** The pager reads "第 1 / 3 页（共 41 条）", or counts in the unit that is given. */
  numbered?: boolean | string
  /** Takes the place of the pager's page numbers, which it words itself. */
  pagerText?: string
  /** The pager shows in any case, also under an empty list. */
  alwaysPaged?: boolean
  /** Without a card of its own, inside a pane that is one. */
  bare?: boolean
}

type Props<Row> = ListFrameProps<Row> & { children: (rows: Row[]) => ReactNode }

/** The card of a list, whatever its rows look like: loading, failed, empty, or rows with a pager. */
export function ListFrame<Row>(props: Props<Row>) {
  const { list, heading, toolbar, empty, emptyHint, failure = '加载失败', count, children } = props
  const { rows, query, isOutdated } = list
  const isPaged = rows?.length
    ? props.alwaysPaged || count || props.afterPages || list.pages > 1
    : props.alwaysPaged && !isOutdated && !query.error
  const unit = typeof props.numbered === 'string' ? props.numbered : '条'
  const card = useRef<View>(null)
  const reveal = useReveal()

  function turnTo(page: number) {
    list.turnTo(page)
    reveal(card.current)
  }

  return (
    <View ref={card} className={props.bare ? undefined : CARD}>
      {heading ? (
        <View className="flex-row flex-wrap items-center gap-2 px-4 py-3">
          <View className="min-w-48 flex-1">
            <Heading title={heading.title} note={heading.note} icon={heading.icon} />
          </View>
          <Buttons actions={heading.actions ?? []} />
        </View>
      ) : null}
      {toolbar ? <View className={`px-4 pb-2 ${heading ? '' : 'pt-2'}`}>{toolbar}</View> : null}
      {rows?.length ? (
        <>
          {query.error ? (
            <View className="p-2">
              <FailureNotice query={query} title={failure} />
            </View>
          ) : null}
          <View aria-busy={isOutdated} className={isOutdated ? 'opacity-50' : ''}>
            {children(rows)}
          </View>
        </>
      ) : query.error ? (
        <EmptyState
          failed
          title={failure}
          description={apiErrorText(query.error)}
          actions={[retryOf(query)]}
        />
      ) : isOutdated ? (
        <Loading text={props.loading} />
      ) : (
        <EmptyState
          icon={props.emptyIcon}
          title={empty}
          description={emptyHint}
          actions={props.emptyAction ? [props.emptyAction] : undefined}
        />
      )}
      {isPaged ? (
        <Pagination
          {...list}
          turnTo={turnTo}
          text={count?.(list.total)}
          numbers={props.pagerText}
          before={props.numbered ? '第 ' : undefined}
          after={
            props.numbered ? ` 页（共 ${list.total} ${unit}）` : props.afterPages?.(list.total)
          }
        />
      ) : null}
    </View>
  )
}

type PaginationProps = Pick<List<unknown>, 'page' | 'pages' | 'turnTo'> & {
  text?: string
  numbers?: string
  before?: string
  after?: string
}

/** Stays in sight at the foot of the window. A second press while a page loads asks for the same. */
function Pagination(props: PaginationProps) {
  const { page, pages, turnTo, text, before = '', after = '' } = props
  return (
    <View className="flex-row items-center gap-3 rounded-b-lg border-t border-line bg-surface px-4 py-2 web:sticky web:bottom-0">
      <View className="flex-1">{text ? <Line tone="muted">{text}</Line> : null}</View>
      <Button label="上一页" disabled={page <= 1} onPress={() => turnTo(page - 1)} />
      <Line>{props.numbers ?? `${before}${page} / ${pages}${after}`}</Line>
      <Button label="下一页" disabled={page >= pages} onPress={() => turnTo(page + 1)} />
    </View>
  )
}
