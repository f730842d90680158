import { View } from 'react-native'
import { failureText } from '@/core/api/api'
import { Icon } from '@/core/ui/icon/icon'
import { Screen } from '@/core/ui/screen'
import { SmartImage } from '@/core/ui/smart-image'
import { ErrorView, LoadingView } from '@/core/ui/state-views'
import { Tag } from '@/core/ui/status-pill'

/** A housekeeper's picture, which fills its parent. */
export function Portrait({ uri }: { uri?: string | null }) {
  if (uri) return <SmartImage uri={uri} className="flex-1" />
  return (
    <View className="flex-1 items-center justify-center bg-brand-soft">
      <Icon name="user" tone="brand" size={48} />
    </View>
  )
}

export function ServiceTags({ names }: { names?: string[] | null }) {
  if (!names?.length) return null
  return (
    <View className="flex-row flex-wrap gap-1.5">
      {names.map((name, at) => (
        <Tag key={at} text={name} tone="brand" />
      ))}
    </View>
  )
}

/** Tells a figure that staff have entered from one that was counted. */
export const EnteredMark = () => <Tag text="资料录入" tone="warning" />

export function LoadingScreen() {
  return (
    <Screen>
      <View className="flex-1 justify-center">
        <LoadingView />
      </View>
    </Screen>
  )
}

/** Says that there is nobody to show, or that reading has failed. */
export function NotShown({ query }: { query: { error: Error | null; refetch: () => unknown } }) {
  const text = query.error ? failureText(query.error, '加载失败') : '未找到该服务人员'
  return <ErrorView text={text} retryLabel="重试" onRetry={() => void query.refetch()} />
}
