import { View } from 'react-native'
import { MINUTES_OF_SEATS } from '@/core/limits'
import { QueryView } from '@/core/query/query-view'
import { useSafeRouter } from '@/core/router/safe-router'
import { Button } from '@/core/ui/button'
import { Card } from '@/core/ui/card'
import { Skeleton } from '@/core/ui/state-views'
import { Stepper } from '@/core/ui/stepper'
import { Text } from '@/core/ui/text'
import type { ElderRecord } from '@/domain/elders/elder-record'
import { AgreementTick } from '../checkout/agreement-tick'
import { BookingSection, Hint } from '../checkout/booking-section'
import { ElderChips } from '../elder-chips'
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
          <AgreementTick
            kind="activity"
            agreements={signUp.agreements}
            checked={form.agreed}
            onChange={(agreed) => change({ agreed })}
            lead="我已阅读并同意"
            note={`，知悉${MINUTES_OF_SEATS}分钟内未支付将自动释放名额`}
          />
          {signUp.needsTravelAgreement ? (
            <AgreementTick
              kind="travel"
              agreements={signUp.agreements}
              checked={form.agreedTravel}
              onChange={(agreedTravel) => change({ agreedTravel })}
              lead="我已阅读并同意"
              note="（近郊出游强制签署）"
            />
          ) : null}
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
