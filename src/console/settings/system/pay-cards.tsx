import { View } from 'react-native'
import { Button, EmptyState, Inline, Line, Loaded, Section } from '@/console/kit'
import type { PayChannel } from '@/console/payments/channels/pay-channel'
import { useScreenQuery } from '@/core/query/use-screen-query'
import { useSafeRouter } from '@/core/router/safe-router'
import { Tag } from '@/core/ui/status-pill'
import { channelOverview, cityPaySummary } from './system-requests'

const LABELS = new Map([
  ['wechat', '微信支付'],
  ['alipay', '支付宝'],
  ['payout', '代付打款'],
  ['bank', '银行收款'],
])

const labelOf = (channel: string) => LABELS.get(channel) ?? channel

export function PayChannelOverviewCard() {
  const router = useSafeRouter()
  const channels = useScreenQuery(channelOverview)
  return (
    <Section
      grows
      icon="credit-card"
      title="支付与提现渠道"
      note="收款/提现授权/代付/银行收款配置概览；当前未接通真实支付链路（env_mode=test，预下单失败自动回退模拟支付）"
    >
      <Loaded query={channels}>
        {(list) =>
          list.length === 0 ? (
            <EmptyState title="暂无渠道配置" />
          ) : (
            list.map((one) => <ChannelRow key={one.channel} {...one} />)
          )
        }
      </Loaded>
      <View className="mt-auto flex-row justify-end border-t border-line pt-3">
        <Button label="去配置支付/代付渠道" onPress={() => router.push('/admin/pay-channels')} />
      </View>
    </Section>
  )
}

function ChannelRow({ channel, enabled, sandbox, realReady, config }: PayChannel) {
  const callback = ['alipay', 'wechat'].includes(channel) && config?.notifyUrl
  return (
    <View className="flex-row items-center gap-2">
      <View className="w-20">
        <Line>{labelOf(channel)}</Line>
      </View>
      <Tag text={enabled ? '已启用' : '已停用'} tone={enabled ? 'success' : 'muted'} />
      <Tag text={sandbox ? '沙箱' : '生产'} tone={sandbox ? 'warning' : 'success'} />
      {realReady === null ? (
        <Tag text="—" tone="muted" />
      ) : (
        <Tag text={realReady ? '齐备' : '未配置'} tone={realReady ? 'success' : 'danger'} />
      )}
      <View className="flex-1">
        <Line quiet lines={1}>
          {callback || '回调：未配置'}
        </Line>
      </View>
    </View>
  )
}

export function CityPayReadinessList() {
  const summary = useScreenQuery(cityPaySummary)
  return (
    <Section
      grows
      icon="city"
      title="各城市支付配置齐备度"
      note="各城市在「系统设置→支付/代付设置」独立配置；此处仅总部只读查看齐备度，不透出任何密钥"
    >
      <Loaded query={summary}>
        {(cities) =>
          cities.length === 0 ? (
            <EmptyState title="暂无城市数据" />
          ) : (
            cities.map(({ cityId, cityName, channels }) => (
              <View key={cityId} className="gap-1">
                <Line strong>{cityName || `城市 ${cityId}`}</Line>
                <Inline>
                  {channels?.map(({ channel, enabled, configured }) => (
                    <Tag
                      key={channel}
                      text={`${labelOf(channel)}${enabled ? '' : '·停'}${configured ? '·齐备' : '·未配置'}`}
                      tone={configured ? 'success' : 'muted'}
                    />
                  ))}
                </Inline>
              </View>
            ))
          )
        }
      </Loaded>
    </Section>
  )
}
