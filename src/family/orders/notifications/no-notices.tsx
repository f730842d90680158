import { View } from 'react-native'
import { Button } from '@/core/ui/button'
import { EmptyView, SkeletonCards } from '@/core/ui/state-views'

type Props = { query: { isPending: boolean; isError: boolean; refetch: () => unknown } }

/** Stands in a list of notices that has none to show. */
export function NoNotices({ query: { isPending, isError, refetch } }: Props) {
  if (isPending) return <SkeletonCards />
  if (!isError) return <EmptyView icon="bell-slash" text="暂无通知" />
  return (
    <EmptyView icon="circle-exclamation" text="消息加载失败，请稍后重试">
      <View className="w-40">
        <Button label="重试" onPress={() => void refetch()} />
      </View>
    </EmptyView>
  )
}
