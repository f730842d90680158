import { View } from 'react-native'
import { Icon } from '@/core/ui/icon/icon'
import { Text } from '@/core/ui/text'
import { listedActions } from './liveness-actions'
import type { LivenessSession } from './liveness-requests'

/** Lists what a session asks for, to be read before the camera opens. */
export function SessionTasks({ session }: { session: LivenessSession }) {
  return (
    <View className="gap-2 rounded-xl bg-brand-soft p-3">
      <Text>
        请按顺序做出动作：
        <Text className="text-lead font-bold text-brand-deep">
          {listedActions(session.actions)}
        </Text>
      </Text>
      <Text>
        请清晰念出数字口令：
        <Text className="text-lead font-bold text-brand-deep">{session.digitCode}</Text>
      </Text>
    </View>
  )
}

/** Names a photo or video that a check needs, and tells whether it is there. */
export function MaterialLabel({ label, isThere }: { label: string; isThere: boolean }) {
  return (
    <View className="flex-row items-center gap-1.5">
      <Text className="shrink font-semibold">
        {label}
        {isThere ? null : <Text className="font-semibold text-danger"> *</Text>}
      </Text>
      {isThere ? <Icon name="circle-check" tone="brand" size={14} /> : null}
    </View>
  )
}
