import { View } from 'react-native'
import { fmtDateTime } from '@/core/format/format'
import { useAction } from '@/core/query/use-action'
import { usePagedQuery } from '@/core/query/use-paged-query'
import { Button } from '@/core/ui/button'
import { PagedList } from '@/core/ui/paged-list'
import { Screen } from '@/core/ui/screen'
import { Text } from '@/core/ui/text'
import { useAuth } from '@/session/auth-context'
import { PageHeader } from '@/session/page-header'
import { LibraryCard, NothingYet } from './library-parts'
import {
  type BrowseHistoryItem,
  browseHistory,
  clearHistory,
  deleteHistoryEntry,
} from './library-requests'
import { priceLabel } from './price-label'

/** The articles and courses that the family has opened. */
export function FamilyHistory() {
  const query = usePagedQuery({ ...browseHistory, enabled: !useAuth().isLoading })
  const remove = useAction(deleteHistoryEntry, {
    confirm: ({ title }) => ({
      title: '删除记录',
      text: `删除「${title}」的浏览记录？`,
      yes: '删除',
      danger: true,
    }),
    done: '已删除',
    perInput: true,
  })
  const clear = useAction(clearHistory, {
    confirm: {
      title: '清空记录',
      text: '确定清空全部浏览记录吗？清空后不可恢复',
      yes: '清空',
      danger: true,
    },
    done: '已清空',
  })
  return (
    <Screen>
      <PageHeader title="浏览记录">
        <Button
          small
          kind="plain"
          label="清空"
          busy={clear.isBusy}
          disabled={query.items.length === 0}
          onPress={() => clear.run()}
        />
      </PageHeader>
      <PagedList
        query={query}
        more="button"
        empty={<NothingYet icon="clock" text="还没有浏览记录，去看看内容" />}
        renderItem={(row) => <HistoryCard row={row} onDelete={() => remove.run(row)} />}
      />
    </Screen>
  )
}

function HistoryCard({ row, onDelete }: { row: BrowseHistoryItem; onDelete: () => void }) {
  const isVideo = row.content_type === 'video'
  const label = priceLabel(row)
  return (
    <LibraryCard
      row={row}
      opens={{ path: isVideo ? '/family/video-content' : '/family/article', id: row.content_id }}
      icon={isVideo ? 'clapperboard' : 'newspaper'}
      badge={isVideo ? '视频' : '文章'}
      removal={{ label: '删除', icon: 'trash-can', onPress: onDelete }}
    >
      {row.subtitle ? (
        <Text numberOfLines={1} className="text-caption text-muted">
          {row.subtitle}
        </Text>
      ) : null}
      <View className="mt-auto flex-row flex-wrap items-center justify-between gap-x-2">
        <Text className={`text-caption ${label.startsWith('¥') ? 'text-price' : 'text-brand'}`}>
          {label}
        </Text>
        <Text className="text-small text-muted">
          浏览于 {row.viewed_at ? fmtDateTime(row.viewed_at) : ''}
        </Text>
      </View>
    </LibraryCard>
  )
}
