import { View } from 'react-native'
import { Button } from '@/console/kit'
import { useScreenQuery } from '@/core/query/use-screen-query'
import { Icon } from '@/core/ui/icon/icon'
import { Text } from '@/core/ui/text'
import { type InboxMessage, inboxBoard } from './inbox-requests'
import { concernedText } from './inbox-rules'
import { useMessageCenter } from './use-message-center'

type Props = {
  boardKey: string
  label?: string
  /** The host opens, or scrolls to, what the item names. */
  onLocateFirst?: (item: InboxMessage) => void
}

/** One line that counts a board's unread items; it is as high in each of its states. */
export function InboxTopEntry({ boardKey, label = '消息接收区', onLocateFirst }: Props) {
  const { data, error, refetch } = useScreenQuery(inboxBoard(boardKey, 'unreadOnly'))
  const openCenter = useMessageCenter(boardKey)
  const waiting = data ?? []
  const unread = waiting.filter(({ read }) => !read)
  const [first] = [...unread, ...waiting]

  if (!first) {
    const pending = error ? '消息加载失败' : '消息加载中…'
    return (
      <View className="min-h-8 flex-row items-center gap-2 self-start rounded-md bg-surface pl-3">
        <Icon name="bell" tone="muted" size={13} />
        <Text className={`text-caption text-muted ${data || error ? '' : 'pr-3'}`}>
          {data ? '暂无新消息' : pending}
        </Text>
        {data ? <Button kind="text" label="进入消息中心" onPress={openCenter} /> : null}
        {!data && error ? <Button kind="text" label="重试" onPress={refetch} /> : null}
      </View>
    )
  }
  return (
    <View className="min-h-8 max-w-full flex-row items-center gap-2 self-start rounded-md bg-warning-soft pl-3">
      <Icon name="bell" tone="warning" size={13} />
      <Text className="shrink text-caption">
        {label}：
        <Text className="text-caption font-semibold">
          {unread.length > 0
            ? `本板块有 ${unread.length} 条未读消息`
            : `本板块有 ${waiting.length} 条待处理`}
        </Text>
        {concernedText(unread.length > 0 ? unread : waiting)}
      </Text>
      <View className="flex-row">
        <Button
          kind="text"
          label={unread.length > 0 ? '只看未读' : '进入消息中心'}
          onPress={openCenter}
        />
        {onLocateFirst ? (
          <Button
            kind="text"
            label={unread.length > 0 ? '定位第一条未读' : '定位第一条'}
            onPress={() => onLocateFirst(first)}
          />
        ) : null}
      </View>
    </View>
  )
}
