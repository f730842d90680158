import type { ReactNode } from 'react'
import { View } from 'react-native'
import { useScreenQuery } from '@/core/query/use-screen-query'
import { openExternal } from '@/core/shell/open-external'
import { safeToast } from '@/core/toast/toast'
import { IconButton } from '@/core/ui/button'
import { Card } from '@/core/ui/card'
import { Icon } from '@/core/ui/icon/icon'
import { Press } from '@/core/ui/press'
import { Spinner } from '@/core/ui/spinner'
import { Text } from '@/core/ui/text'
import { useCityId, useHasAddress } from '@/device/city/service-city'
import { copyToClipboard } from '@/device/clipboard'
import { useAuth } from '@/session/auth-context'
import type { SupportPhoneLine } from '../support-phones'
import { caregiverCity, hotlines } from './hotline-requests'

type Props = {
  /**
   * The city whose lines stand above those of headquarters: the user's own unless said; null for
   * none.
   */
  cityId?: number | null
}

export function HotlinesCard({ cityId: given }: Props) {
  const { role } = useAuth()
  const isCaregivers = given === undefined && role === 'caregiver'
  const familyCity = useCityId(given === undefined && !isCaregivers)
  const hasAddress = useHasAddress()
  const workCity = useScreenQuery({ ...caregiverCity, enabled: isCaregivers })
  const ownCity = isCaregivers ? (workCity.data ?? null) : familyCity
  const cityId = (given === undefined ? ownCity : given) || null
  const { data, isError, refetch } = useScreenQuery({
    ...hotlines(cityId),
    enabled: !(isCaregivers && workCity.isPending),
  })

  if (!data) {
    return (
      <Card flush>
        {isError ? (
          <Retry onPress={refetch} />
        ) : (
          <View className="items-center gap-2 py-6">
            <Spinner />
            <Text className="text-muted">加载中…</Text>
          </View>
        )}
      </Card>
    )
  }
  const { city, hq, fallback } = data
  // A caregiver's city comes with her onboarding: until then there is no address that she could add.
  const isHqOnly = given === null || (isCaregivers && workCity.data === null)
  if (isHqOnly && hq.length + fallback.length === 0) return null
  return (
    <Card flush className="pb-1">
      {isHqOnly ? null : (
        <Group title="本城市客服" lines={cityId ? city : []}>
          {isCaregivers && workCity.isLoadingError ? (
            <Retry onPress={workCity.refetch} />
          ) : (
            <Text className="px-4 py-3 text-muted">
              {cityId || hasAddress ? '暂未配置，请联系平台客服' : '添加地址后可查看本地客服电话'}
            </Text>
          )}
        </Group>
      )}
      {hq.length > 0 ? <Group title="平台总部客服" lines={hq} /> : null}
      {fallback.length > 0 ? <Group title="总部客服热线" lines={fallback} /> : null}
    </Card>
  )
}

function Retry({ onPress }: { onPress: () => unknown }) {
  return (
    <Press
      onPress={() => void onPress()}
      className="flex-row items-center justify-center gap-2 px-4 py-5"
    >
      <Icon name="circle-exclamation" tone="warning" />
      <Text>客服电话加载失败，点击重试</Text>
    </Press>
  )
}

type GroupProps = {
  title: string
  lines: SupportPhoneLine[]
  /** Stands in for lines where there are none. */
  children?: ReactNode
}

function Group({ title, lines, children }: GroupProps) {
  return (
    <View>
      <View className="flex-row items-center gap-2 px-4 pt-3.5">
        <Icon name="phone" tone="brand" size={12} />
        <Text role="heading" className="text-caption font-bold text-muted">
          {title}
        </Text>
      </View>
      {lines.length === 0
        ? children
        : lines.map((line, at) => <PhoneLine key={line.id} line={line} isFirst={at === 0} />)}
    </View>
  )
}

function PhoneLine({
  line: { phone, label },
  isFirst,
}: {
  line: SupportPhoneLine
  isFirst: boolean
}) {
  const number = phone.replace(/[^\d+]/g, '')
  async function copy() {
    if (await copyToClipboard(number)) safeToast('success', '号码已复制')
  }
  return (
    <View className={`justify-center ${isFirst ? '' : 'border-t border-line'}`}>
      <Press
        label={`拨打${label} ${phone}`}
        onPress={() => void openExternal(`tel:${number}`)}
        className="flex-row items-center gap-14 px-4 py-2.5 active:bg-page"
      >
        <View className="min-w-0 flex-1">
          <Text className="text-lead font-bold">{phone}</Text>
          {label ? <Text className="text-caption text-muted">{label}</Text> : null}
        </View>
        <View className="size-10 items-center justify-center rounded-full bg-brand">
          <Icon name="phone" tone="surface" />
        </View>
      </Press>
      {/* The copy button lies on the row, not in it: a button holds no second one. */}
      <View className="absolute right-16">
        <IconButton icon="copy" label={`复制 ${phone}`} tone="muted" onPress={copy} />
      </View>
    </View>
  )
}
