import { View } from 'react-native'
import { useSafeAreaInsets } from 'react-native-safe-area-context'
import { ScopedVariables } from 'uniwind'
import { asFlag, asId, asText } from '@/core/router/params'
import { useSafeSearchParams } from '@/core/router/safe-router'
import { Screen } from '@/core/ui/screen'
import { Text } from '@/core/ui/text'
import { colors } from '@/core/ui/theme'
import { useAuth } from '@/session/auth-context'
import { BackButton } from '@/session/back-button'
import { SupportCenter } from './support-center'

/** What leads here says which ticket it is about, or that all of them are wanted. */
const WANTED = { ticketId: asId, list: asFlag }

const PRESETS = {
  ...WANTED,
  presetSubject: asText,
  presetContent: asText,
  source: asText,
  sourceId: (value: unknown) => asId(value) ?? asText(value),
}

export function FamilySupportScreen() {
  const { ticketId, list, ...preset } = useSafeSearchParams(PRESETS)
  const { presetSubject, presetContent, source, sourceId } = preset
  const { token, isLoading } = useAuth()
  if (isLoading) return <Screen />
  return (
    <SupportCenter
      key={`${token} ${ticketId}`}
      of="family"
      ticketId={ticketId}
      isList={list}
      header={
        <Band above="晴禾乐居 · 双级客服体系" below="普通咨询本地城市受理 · 投诉纠纷总部质控裁定" />
      }
      preset={{ subject: presetSubject, content: presetContent, source, sourceId }}
    />
  )
}

const NAVY = { '--color-brand': colors.navy, '--color-brand-soft': colors['navy-soft'] }

export function CgSupportScreen() {
  const { ticketId, list } = useSafeSearchParams(WANTED)
  const { token, role, isLoading } = useAuth()
  if (isLoading || (token && role !== 'caregiver')) return <Screen />
  return (
    <ScopedVariables variables={NAVY}>
      <SupportCenter
        key={`${token} ${ticketId}`}
        of="caregiver"
        ticketId={ticketId}
        isList={list}
        header={
          <Band
            above="护理员工作台 · 双级客服体系"
            below="咨询/申诉本地城市受理 · 对结果不满可升级总部质控"
          />
        }
      />
    </ScopedVariables>
  )
}

function Band({ above, below }: { above: string; below: string }) {
  const { top } = useSafeAreaInsets()
  return (
    <View className="gap-2 rounded-b-3xl bg-brand px-4 pb-4" style={{ paddingTop: top + 12 }}>
      <View className="flex-row items-center gap-3">
        <BackButton />
        <View className="flex-1">
          <Text className="text-small text-surface">{above}</Text>
          <Text role="heading" className="text-headline font-bold text-surface">
            联系客服
          </Text>
        </View>
      </View>
      <Text className="text-caption text-surface">{below}</Text>
    </View>
  )
}
