import { useState } from 'react'
import { View } from 'react-native'
import { MINUTES_OF_SEATS } from '@/core/limits'
import { QueryView } from '@/core/query/query-view'
import { useSafeRouter } from '@/core/router/safe-router'
import { Button } from '@/core/ui/button'
import { Card } from '@/core/ui/card'
import { Checkbox } from '@/core/ui/checkbox'
import { Skeleton } from '@/core/ui/state-views'
import { Stepper } from '@/core/ui/stepper'
import { Text } from '@/core/ui/text'
import type { ElderRecord } from '@/domain/elders/elder-record'
import { NO_TEXT_YET } from '../checkout/booking-agreements'
import { BookingSection, Hint } from '../checkout/booking-section'
import { ElderChips } from '../elder-chips'
import { TallSheet } from '../tall-sheet'
import type { ActivitySession } from './activity-requests'
import type { SignUp } from './use-sign-up'

type Props = { signUp: SignUp; session: ActivitySession }

/** The people who come along to the picked session, and what that costs. */
export function SignUpForm({ signUp, session }: Props) {
  const { form, change, fee, isSubmitting } = signUp
  const amount = `¥${fee.toFixed(2)}`
  return (
    <BookingSection title="报名信息">
      <Card className="gap-4">
        <View className="gap-1">
          <Text className="font-semibold">参与老人（必选）</Text>
          <QueryView inline query={signUp.elders} loading={<Skeleton className="h-11 w-2/3" />}>
            {(elders) => <ElderChoice signUp={signUp} elders={elders} />}
          </QueryView>
        </View>
        <View className="gap-2">
          <Text className="font-semibold">参与人数（含老人本人/陪同家属）</Text>
          <View className="flex-row flex-wrap items-center gap-x-3">
            <Stepper
              label="参与人数"
              value={form.participants}
              min={1}
              max={signUp.most}
              onChange={(participants) => change({ participants })}
            />
            <Hint>本场次剩余 {session.remaining_slots} 名额</Hint>
          </View>
        </View>
        <View className="flex-row items-baseline justify-between">
          <Text className="font-semibold">报名费用（{form.participants} 人）</Text>
          <Text aria-live="polite" className="text-title font-bold text-price">
            {amount}
          </Text>
        </View>
        <View>
          <Checkbox
            checked={form.agreed}
            onChange={(agreed) => change({ agreed })}
            label={`我已阅读并同意《活动报名电子协议》，知悉${MINUTES_OF_SEATS}分钟内未支付将自动释放名额`}
          />
          {signUp.needsTravelAgreement ? <TravelAgreement signUp={signUp} /> : null}
        </View>
        <Button
          label={isSubmitting ? '提交中…' : `立即报名 · ${amount}`}
          busy={isSubmitting}
          disabled={signUp.elders.data === undefined}
          onPress={signUp.signUp}
        />
      </Card>
    </BookingSection>
  )
}

type ElderProps = { signUp: SignUp; elders: readonly ElderRecord[] }

function ElderChoice({ signUp: { isLoggedIn, form, change }, elders }: ElderProps) {
  const router = useSafeRouter()
  if (elders.length > 0) {
    return (
      <ElderChips
        label="参与老人"
        elders={elders}
        value={form.elderId}
        onChange={(elderId) => change({ elderId })}
      />
    )
  }
  return (
    <Button
      small
      kind="soft"
      label={isLoggedIn ? '暂无老人档案，点击去添加' : '登录后选择老人档案'}
      onPress={() => router.push(isLoggedIn ? '/family/elders' : '/family-login')}
    />
  )
}

const TRAVEL = '出行须知与安全协议'

function TravelAgreement({ signUp: { form, change, travelText } }: Pick<Props, 'signUp'>) {
  const [isOpen, setIsOpen] = useState(false)
  const close = () => setIsOpen(false)
  return (
    <>
      <Checkbox
        checked={form.agreedTravel}
        disabled={!travelText}
        onChange={(agreedTravel) => change({ agreedTravel })}
        label={`我已阅读并同意《${TRAVEL}》`}
      >
        我已阅读并同意
        <Text role="link" className="font-semibold text-brand" onPress={() => setIsOpen(true)}>
          《{TRAVEL}》
        </Text>
        （近郊出游强制签署）
      </Checkbox>
      {isOpen ? (
        <TallSheet
          title={TRAVEL}
          onClose={close}
          footer={
            <Button
              label="我已阅读并同意"
              disabled={!travelText}
              onPress={() => {
                change({ agreedTravel: true })
                close()
              }}
            />
          }
        >
          <Text className="leading-6">{travelText || NO_TEXT_YET}</Text>
        </TallSheet>
      ) : null}
    </>
  )
}
