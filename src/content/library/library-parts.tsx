import type { ReactNode } from 'react'
import { View } from 'react-native'
import { type Path, useSafeRouter } from '@/core/router/safe-router'
import { safeToast } from '@/core/toast/toast'
import { Button } from '@/core/ui/button'
import { Card } from '@/core/ui/card'
import type { IconName } from '@/core/ui/icon/glyphs'
import { Press } from '@/core/ui/press'
import { EmptyView } from '@/core/ui/state-views'
import { Tag } from '@/core/ui/status-pill'
import { Text } from '@/core/ui/text'
import { ContentCover } from '../articles/content-cover'

const OFFLINE = '该内容已下架'

type Props = {
  row: { title: string; cover_url?: string; is_offline?: boolean }
  opens: { path: Path; id: number }
  /** Stands in for a missing cover. */
  icon?: IconName
  badge?: string
  /** What is said at the bottom, beside the button that removes the row. */
  note?: string
  removal: { label: string; icon: IconName; onPress: () => void }
  children: ReactNode
}

/** A row of the favourites or of the history. */
export function LibraryCard({ row, opens, icon, badge, note, removal, children }: Props) {
  const router = useSafeRouter()
  const open = () =>
    row.is_offline ? safeToast('info', OFFLINE) : router.push(opens.path, { id: opens.id })
  return (
    <Card flush>
      <Press label={row.title} onPress={open} className="flex-row gap-3 p-3">
        <ContentCover uri={row.cover_url} icon={icon} />
        <View className="flex-1 gap-1">
          <View className="flex-row items-start gap-2">
            <Text
              numberOfLines={2}
              className={`flex-1 font-semibold ${row.is_offline ? 'text-muted' : ''}`}
            >
              {row.title}
            </Text>
            {badge ? <Tag text={badge} tone="brand" /> : null}
          </View>
          {children}
          {row.is_offline ? (
            <View className="flex-row">
              <Tag text={OFFLINE} tone="neutral" />
            </View>
          ) : null}
        </View>
      </Press>
      <View className="flex-row items-center border-t border-line px-3">
        <Text className="flex-1 text-small text-muted">{note}</Text>
        <Button small kind="plain" {...removal} />
      </View>
    </Card>
  )
}

export function NothingYet({ icon, text }: { icon: IconName; text: string }) {
  const router = useSafeRouter()
  return (
    <EmptyView icon={icon} text={text}>
      <Button label="去看看" onPress={() => router.push('/family/article-list')} />
    </EmptyView>
  )
}
