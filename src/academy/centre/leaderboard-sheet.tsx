import { ScrollView, View } from 'react-native'
import { QueryView } from '@/core/query/query-view'
import { useScreenQuery } from '@/core/query/use-screen-query'
import { Icon } from '@/core/ui/icon/icon'
import { Sheet } from '@/core/ui/sheet'
import { EmptyView } from '@/core/ui/state-views'
import { Text } from '@/core/ui/text'
import { palette } from '@/core/ui/theme'
import { studyLeaderboard } from '../study-requests'

const PLACES = [
  { name: 'crown', color: palette.medal.gold },
  { name: 'medal', color: palette.medal.silver },
  { name: 'medal', color: palette.medal.bronze },
] as const

export function LeaderboardSheet({ onClose }: { onClose: () => void }) {
  const query = useScreenQuery(studyLeaderboard)
  const myRank = query.data?.myRank
  return (
    <Sheet
      visible
      staysOnBackdrop
      title="学习达人排行榜"
      onClose={onClose}
      footer={
        myRank ? (
          <Text className="text-center font-semibold text-brand">{`我的排名：第 ${myRank} 名`}</Text>
        ) : undefined
      }
    >
      <ScrollView tabIndex={0} className="max-h-105" contentContainerClassName="gap-1 px-4">
        <QueryView query={query}>
          {({ list }) =>
            list?.length ? (
              list.map(({ caregiver_id, name, study_points, is_me }, at) => (
                <View
                  key={caregiver_id}
                  className={`flex-row items-center gap-3 rounded-xl px-4 py-3 ${is_me ? 'bg-brand-soft' : ''}`}
                >
                  <Icon tone="faint" size={20} {...(PLACES[at] ?? { name: 'user' })} />
                  <Text className="flex-1">{is_me ? `${name}（我）` : name}</Text>
                  <Text className="font-semibold text-brand">{`${study_points} 分`}</Text>
                </View>
              ))
            ) : (
              <EmptyView icon="medal" text="暂无排名数据" />
            )
          }
        </QueryView>
      </ScrollView>
    </Sheet>
  )
}
