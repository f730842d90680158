import { View } from 'react-native'
import type { AppRole } from '@/core/logins/saved-logins'
import { Icon } from '@/core/ui/icon/icon'
import { Text } from '@/core/ui/text'
import { QuickReplies } from './quick-replies'

export const ASSISTANT_NAMES = { family: '智能客服', caregiver: '智能助手' }

const WELCOMES = {
  caregiver: '你好，我是晴禾乐居护理员助手，可以为你解答接单规范、资质要求与报酬结算问题。',
  housekeeping: '您好，我是晴禾乐居家政服务管家，可以为您解答工单、扣费、预约与投诉问题',
  family: '你好，我是晴禾乐居智能客服，可以为你解答服务、商品、价格与政策问题。',
}

type Props = {
  role: AppRole
  scene?: string
  suggestions: string[]
  onPick: (text: string) => void
}

export function WelcomePanel({ role, scene, suggestions, onPick }: Props) {
  return (
    <View className="gap-3">
      <View className="gap-3 rounded-2xl bg-surface p-4">
        <View className="flex-row items-center gap-3">
          <View className="size-11 items-center justify-center rounded-full bg-brand">
            <Icon name="headset" tone="surface" size={20} />
          </View>
          <Text className="text-lead font-bold">{ASSISTANT_NAMES[role]}</Text>
        </View>
        <Text className="text-lead">
          {WELCOMES[role === 'family' && scene === 'housekeeping' ? scene : role]}
        </Text>
      </View>
      <QuickReplies texts={suggestions} onPick={onPick} />
    </View>
  )
}
