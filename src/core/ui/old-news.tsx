import { useState } from 'react'
import { View } from 'react-native'
import { NoAnswer } from '../api/api'
import { fmtDurationMin } from '../format/format'
import { useTicker } from '../use-ticker'
import { Icon } from './icon/icon'
import { Text } from './text'

/** What is shown although the backend does not answer. */
export interface OldNews {
  /** Why; nothing while an answer is still awaited. */
  error: Error | null
  /** When it was read, by the phone's clock. */
  readAt: number
}

export const NO_LINE = '网络已断开'

const causeOf = (error: Error | null) =>
  !error ? '网络较慢' : error instanceof NoAnswer ? NO_LINE : '平台暂时没有响应'

/** Tells how old the page is. It is read again by itself. */
export function OldNewsStrip({ error, readAt }: OldNews) {
  const [now, setNow] = useState(Date.now)
  useTicker(10_000, () => setNow(Date.now()))
  const age = fmtDurationMin((now - readAt) / 60_000)
  return (
    <View role="status" className="flex-row items-center gap-2 bg-warning-soft px-4 py-2.5">
      <Icon name="triangle-exclamation" tone="warning" size={15} />
      <Text className="flex-1 font-semibold text-warning">
        {causeOf(error)}，以下是{age ? `${age}前` : '刚才'}的内容
      </Text>
    </View>
  )
}
