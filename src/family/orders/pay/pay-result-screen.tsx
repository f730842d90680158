import { useQuery } from '@tanstack/react-query'
import { View } from 'react-native'
import { useSafeRouter, useSafeSearchParams } from '@/core/router/safe-router'
import { Button } from '@/core/ui/button'
import { Card } from '@/core/ui/card'
import { Icon } from '@/core/ui/icon/icon'
import { Press } from '@/core/ui/press'
import { Chevron } from '@/core/ui/row'
import { Screen } from '@/core/ui/screen'
import { Text } from '@/core/ui/text'
import { isFamilyVerified } from './pay-requests'
import { PAY_RESULT_PARAMS, readPayResult } from './pay-result'

/** Shows what came of a payment, of a service or in the mall, as the paying screen tells it. */
export function PayResultScreen() {
  const router = useSafeRouter()
  const result = readPayResult(useSafeSearchParams(PAY_RESULT_PARAMS))
  const { isPaid, isMall, isService } = result
  const { data: isVerified } = useQuery({ ...isFamilyVerified, enabled: isPaid && isService })

  function openOrder() {
    if (isMall) router.replace('/family/mall-orders')
    else router.dismissTo('/family/order-detail', { id: result.orderId })
  }

  return (
    <Screen>
      <View className="flex-1 gap-4 px-4 pt-8 pb-6">
        <Verdict result={result} />
        {result.isMockPaid ? <MockWarning /> : null}
        <Card className="gap-3">
          <ResultLine name="订单号" value={result.orderNo} />
          {result.visit ? <ResultLine name="预约时间" value={result.visit} /> : null}
          <ResultLine name="支付方式" value={result.channel} />
          <ResultLine name="支付金额" value={result.amount} isPrice />
          <ResultLine name="支付时间" value={result.paidAt} />
        </Card>
        {isService && isVerified === false ? (
          <Press
            onPress={() => router.push('/family/verify')}
            className="flex-row items-center gap-3 rounded-2xl bg-warning-soft px-4 py-3"
          >
            <Icon name="triangle-exclamation" tone="warning" />
            <Text className="flex-1 text-warning">完成实名认证可优先派单并享受服务保障</Text>
            <Chevron />
          </Press>
        ) : null}
        <View className="mt-auto gap-3 pt-2">
          <Button label={isPaid ? '查看订单' : '重新支付'} onPress={openOrder} />
          <Button kind="soft" label="返回首页" onPress={() => router.replace('/')} />
        </View>
      </View>
    </Screen>
  )
}

function Verdict({ result }: { result: ReturnType<typeof readPayResult> }) {
  const { isPaid, title, subtitle, amount } = result
  return (
    <View className="items-center gap-1">
      <View
        className={`mb-2 size-16 items-center justify-center rounded-full ${isPaid ? 'bg-success-soft' : 'bg-danger-soft'}`}
      >
        <Icon name={isPaid ? 'check' : 'xmark'} tone={isPaid ? 'success' : 'danger'} size={30} />
      </View>
      <Text role="heading" className="text-headline font-bold">
        {title}
      </Text>
      <Text className="text-center text-muted">{subtitle}</Text>
      <Text className="mt-2 text-amount font-bold text-price">{amount}</Text>
    </View>
  )
}

const MockWarning = () => (
  <View className="flex-row gap-3 rounded-2xl bg-warning-soft px-4 py-3">
    <Icon name="triangle-exclamation" tone="warning" />
    <View className="flex-1 gap-1">
      <Text className="font-semibold text-warning">测试环境 · 模拟支付，非真实扣款</Text>
      <Text className="text-warning">
        本笔支付为测试环境模拟完成，未发生真实资金变动，请勿视为已收款
      </Text>
    </View>
  </View>
)

const ResultLine = ({
  name,
  value,
  isPrice,
}: {
  name: string
  value: string
  isPrice?: boolean
}) => (
  <View className="flex-row justify-between gap-4">
    <Text className="text-muted">{name}</Text>
    <Text className={`shrink text-right ${isPrice ? 'text-price' : ''}`}>{value}</Text>
  </View>
)
