import { useWindowDimensions, View } from 'react-native'
import type { InboxMessage } from '@/console/inbox'
import { inChina } from '@/core/format/china-time'
import { momentOf } from '@/core/format/format'
import type { Link } from '@/core/router/safe-router'
import { Icon } from '@/core/ui/icon/icon'
import { Text } from '@/core/ui/text'
import { palette } from '@/core/ui/theme'
import { Badge, SidebarControl } from './sidebar-parts'

type Props = Link & {
  badge: number
  recent: InboxMessage[]
  /** Leads to what a message is about. */
  linkOf: (item: InboxMessage) => Link
  unknown?: string
  /** Its page is open. */
  isActive: boolean
}

/** The least height of a window that has room for the card beside the menu. */
const TALL_WINDOW = 800

export function InboxSidebarCard({ badge, recent, linkOf, unknown, isActive, ...link }: Props) {
  const rows = useWindowDimensions().height < TALL_WINDOW ? 1 : 3
  return (
    <View className="rounded-md bg-black/15 p-1">
      <SidebarControl
        {...link}
        label="打开统一消息中心"
        aria-current={isActive ? 'page' : undefined}
        className="gap-1.5 px-2 py-1.5"
      >
        <View className="flex-row items-center gap-2">
          <Icon name="envelope" color={palette.white} size={13} />
          <Text className="flex-1 text-small font-semibold text-white">统一消息中心</Text>
          <Badge count={badge} />
        </View>
        {recent.length === 0 ? (
          <Text className="text-small text-white/75">{unknown ?? '暂无新消息'}</Text>
        ) : null}
      </SidebarControl>
      <View role="group" aria-label="最新消息">
        {recent.slice(0, rows).map((item) => {
          const { id, title, read, createdAt } = item
          const time = inChina(momentOf(createdAt ?? ''))
          return (
            <SidebarControl key={id} {...linkOf(item)} className="flex-row gap-2 px-2 py-0.5">
              <View
                className={`mx-[3px] mt-1.5 h-1.5 w-1.5 rounded-full ${read ? 'bg-white/30' : 'bg-orange-500'}`}
              />
              <View className="flex-1">
                <Text
                  numberOfLines={1}
                  className={`text-small ${read ? 'text-white/75' : 'font-semibold text-white'}`}
                >
                  {title || '（无标题）'}
                </Text>
                {time.isValid() ? (
                  <Text className="text-small tabular-nums text-white/70">
                    {time.format('MM-DD HH:mm')}
                  </Text>
                ) : null}
              </View>
            </SidebarControl>
          )
        })}
      </View>
    </View>
  )
}
