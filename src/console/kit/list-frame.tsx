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
  /** The list's own heading, on a page with more on it. */
  heading?: { title: string; note?: string; icon?: IconName; actions?: Maybe<Action>[] }
  /** What stands between the heading and the rows: a `BatchBar`, or a line of sums. */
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
  /**
   * The pager's words; none hide it. Without this it says "1 / 3" where there is a second page. Of
   * two texts the first stands at the line's start.
   */
  pager?: (at: Place) => string | [start: string, text: string] | false
  /** Leaves out the card, inside a pane that is one. */
  bare?: boolean
}

/** How far a list is turned, for the words of its pager. */
export type Place = Pick<List<unknown>, 'page' | 'pages' | 'total'>

/** The pager's usual words: "1 / 3". */
export const pageNumbers = ({ page, pages }: Place) => `${page} / ${pages}`

const fromSecondPage = (at: Place) => at.pages > 1 && pageNumbers(at)

type Props<Row> = ListFrameProps<Row> & { children: (rows: Row[]) => ReactNode }

/** The card of a list, whatever its rows look like: loading, failed, empty, or rows with a pager. */
export function ListFrame<Row>(props: Props<Row>) {
  const { list, heading, toolbar, empty, emptyHint, failure = '加载失败', children } = props
  const { rows, query, isOutdated } = list
  const { pager = fromSecondPage } = props
  const isKnown = rows?.length || !(isOutdated || query.error)
  const words = isKnown && pager(list)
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
      {words ? <Pagination {...list} turnTo={turnTo} words={words} /> : null}
    </View>
  )
}

type PaginationProps = Pick<List<unknown>, 'page' | 'pages' | 'turnTo'> & {
  words: string | [start: string, text: string]
}

/** Stays in sight at the foot of the window. A second press while a page loads asks for the same. */
function Pagination({ page, pages, turnTo, words }: PaginationProps) {
  const [start, text] = typeof words === 'string' ? ['', words] : words
  return (
    <View className="flex-row items-center gap-3 rounded-b-lg border-t border-line bg-surface px-4 py-2 web:sticky web:bottom-0">
      <View className="flex-1">{start ? <Line tone="muted">{start}</Line> : null}</View>
      <Button label="上一页" disabled={page <= 1} onPress={() => turnTo(page - 1)} />
      <Line>{text}</Line>
      <Button label="下一页" disabled={page >= pages} onPress={() => turnTo(page + 1)} />
    </View>
  )
}
