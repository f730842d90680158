import { useState } from 'react'
import { View } from 'react-native'
import { Button, Control, Notice, type Point, RowMenu } from '@/console/kit'
import { useMay, usePageLink } from '@/console/shell'
import { TICKET_DESK } from '@/console/shell/rights'
import { useAction } from '@/core/query/use-action'
import { useScreenQuery } from '@/core/query/use-screen-query'
import { Gradually } from '@/core/ui/gradually'
import { Icon } from '@/core/ui/icon/icon'
import { Spinner } from '@/core/ui/spinner'
import { Text } from '@/core/ui/text'
import { type InboxMessage, inboxBoard, markRead, muteTicket } from './inbox-requests'
import { InboxRow } from './inbox-row'
import { targetOf, ticketOf } from './inbox-rules'
import { useMessageCenter } from './use-message-center'

const READ_ROWS = 3

type Props = { boardKey: string; title?: string }

/**
 * A board's unread items, then a few read ones: the card at the end of the page that works them,
 * whose own content comes first.
 */
export const InboxPanel = (props: Props) => (
  <Gradually first={0} step={1}>
    <Panel {...props} />
  </Gradually>
)

function Panel({ boardKey, title = '消息接收区' }: Props) {
  const board = useScreenQuery(inboxBoard(boardKey, 'unreadFirst'))
  const linkTo = usePageLink()
  const mayMute = useMay()(TICKET_DESK)
  const openCenter = useMessageCenter(boardKey)
  const mark = useAction(markRead, { perInput: true, failed: () => {} })
  const mute = useAction(muteTicket, { perInput: true })
  const [menu, setMenu] = useState<{ item: InboxMessage; at: Point }>()
  /** The answer whose read items are unfolded: the next one folds them again. */
  const [unfoldedAt, setUnfoldedAt] = useState<number>()
  const isUnfolded = unfoldedAt === board.dataUpdatedAt

  const items = board.data ?? []
  const unread = items.filter(({ read }) => !read)
  // What waits stays in sight, also once it was read.
  const waiting = items.filter(({ read, waits }) => read && waits)
  const read = items.filter(({ read, waits }) => read && !waits)

  function subtitle() {
    if (board.isFetching) return '正在加载…'
    if (board.error) return '消息加载失败'
    if (unread.length > 0) return `未读 ${unread.length} 条 · 共 ${items.length} 条`
    return waiting.length > 0 ? `待处理 ${waiting.length} 条` : '暂无新消息'
  }

  function open(item: InboxMessage) {
    if (!item.read) void mark.run(item.id)
    const [path, params] = targetOf(item)
    linkTo(path, params)?.onPress()
  }

  const row = (item: InboxMessage) => (
    <InboxRow
      key={item.id}
      item={item}
      onOpen={() => open(item)}
      onMenu={(at) => setMenu({ item, at })}
    />
  )
  const desk = linkTo('/admin/support')
  const ticket = menu?.item.kind === 'ticket' ? ticketOf(menu.item) : undefined

  return (
    <View className="overflow-hidden rounded-lg border border-line bg-surface">
      <View className="min-h-12 flex-row items-center gap-3 pr-3 pl-4">
        <View className="flex-1 flex-row flex-wrap items-center gap-x-3 py-2">
          <Text role="heading" aria-level={2} className="font-semibold">
            {title}
          </Text>
          <Text className="text-small text-muted">{subtitle()}</Text>
        </View>
        <Button kind="text" label="查看全部" onPress={openCenter} />
      </View>
      {items.length === 0 ? (
        <View className="min-h-18 justify-center border-t border-line px-4">
          {board.data ? (
            <Text className="text-center text-caption text-muted">暂无新消息</Text>
          ) : board.error ? (
            <Notice tone="danger" action={{ label: '重试', onPress: board.refetch }}>
              加载失败，请稍后重试
            </Notice>
          ) : (
            <Spinner size={16} />
          )}
        </View>
      ) : null}
      {[...unread, ...waiting].map(row)}
      {read.length > 0 ? (
        <Control
          aria-expanded={isUnfolded}
          onPress={() => setUnfoldedAt(isUnfolded ? undefined : board.dataUpdatedAt)}
          className="h-10 flex-row items-center gap-2 border-t border-line px-4 hover:bg-brand-soft"
        >
          <Text className="text-small text-muted">已读消息 {read.length} 条</Text>
          <Icon name={isUnfolded ? 'chevron-up' : 'chevron-down'} tone="muted" size={11} />
        </Control>
      ) : null}
      {isUnfolded ? read.slice(0, READ_ROWS).map(row) : null}
      {menu ? (
        <RowMenu
          title={menu.item.title}
          at={menu.at}
          onClose={() => setMenu(undefined)}
          entries={[
            mayMute &&
              ticket !== undefined && {
                label: '静音（不再提醒角标）',
                onPress: () => mute.run(ticket),
              },
            menu.item.kind === 'ticket' && desk
              ? { label: '打开客服中心', onPress: desk.onPress }
              : { label: '查看全部', onPress: openCenter },
          ]}
        />
      ) : null}
    </View>
  )
}
