import { View } from 'react-native'
import { Button } from '@/core/ui/button'
import { Icon } from '@/core/ui/icon/icon'
import { Spinner } from '@/core/ui/spinner'
import { Text } from '@/core/ui/text'
import { isRetryableOcrError, UNREADABLE } from './id-card-ocr'
import type { Recognition } from './use-id-card-photos'

const TITLES = {
  failed: UNREADABLE,
  not_configured: '自动识别未配置，请手动填写',
}

type Props = { recognition: Recognition; onRetry: () => void }

/** Says how reading the ID card went. */
export function RecognitionBanner({ recognition, onRetry }: Props) {
  const { state, message, count, code } = recognition
  if (state === 'idle') return null
  if (state === 'identifying') {
    return (
      <View role="status" className="flex-row items-center gap-2 rounded-xl bg-page p-3">
        <Spinner size={16} />
        <Text>识别中…</Text>
      </View>
    )
  }
  if (state === 'partial') {
    return (
      <View role="status" className="flex-row items-center gap-2 rounded-xl bg-brand-soft p-3">
        <Icon name="circle-check" tone="brand" />
        <Text className="shrink text-brand">已自动识别 {count} 项，请核对并修正</Text>
      </View>
    )
  }
  const title = TITLES[state]
  return (
    <View role="alert" className="gap-2 rounded-xl bg-warning-soft p-3">
      <Text className="font-semibold text-warning">{title}</Text>
      {message && message !== title ? <Text className="text-warning">{message}</Text> : null}
      {isRetryableOcrError(code) ? (
        <Button small kind="soft" label="重试识别" onPress={onRetry} />
      ) : (
        <Text className="text-warning">请手动填写下方信息</Text>
      )}
    </View>
  )
}
