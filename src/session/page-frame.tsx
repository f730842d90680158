import { View } from 'react-native'
import { useSafeAreaInsets } from 'react-native-safe-area-context'
import { LOST_SCRIPT, type StandInProps } from '@/core/ui/lazy-part'
import { ErrorView, SkeletonCards } from '@/core/ui/state-views'
import { PageHeader } from './page-header'

/** What can be drawn of a page before its script is there: the title, the way back and the ground. */
export function PageFrame({ title = '', isTab, retry }: StandInProps) {
  const { top } = useSafeAreaInsets()
  return (
    <View className="flex-1 bg-page" style={{ paddingTop: top }}>
      <PageHeader title={title} isTab={isTab} />
      <View className="px-4">
        {retry ? <ErrorView text={LOST_SCRIPT} onRetry={retry} /> : <SkeletonCards />}
      </View>
    </View>
  )
}
