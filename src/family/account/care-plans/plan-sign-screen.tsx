import { useEffect, useEffectEvent, useRef, useState } from 'react'
import { ScrollView, View } from 'react-native'
import { Alert, showAlert } from '@/core/dialogs/dialog-bus'
import { QueryView } from '@/core/query/query-view'
import { useAction } from '@/core/query/use-action'
import { useScreenQuery } from '@/core/query/use-screen-query'
import { asId } from '@/core/router/params'
import { useSafeRouter, useSafeSearchParams } from '@/core/router/safe-router'
import { safeToast } from '@/core/toast/toast'
import { Button } from '@/core/ui/button'
import { Card } from '@/core/ui/card'
import { Checkbox } from '@/core/ui/checkbox'
import { Screen } from '@/core/ui/screen'
import { EmptyView } from '@/core/ui/state-views'
import { Text } from '@/core/ui/text'
import { SignaturePad } from '@/device/signature/lazy-signature-pad'
import { MissingForSignature, type SignatureHandle } from '@/device/signature/signature-frame'
import { type CarePlanDetail, itemLine, planHours } from '@/domain/care-plans/care-plan'
import { PageHeader } from '@/session/page-header'
import { useRequireAuth } from '@/session/use-require-auth'
import { confirmPlan, planToSign } from './plan-requests'

const PARAMS = { id: asId }
const MISSING = '护理计划不存在或已被移除'

export function FamilyCarePlanSignScreen() {
  const { ready } = useRequireAuth('family')
  const router = useSafeRouter()
  const { id } = useSafeSearchParams(PARAMS)
  const query = useScreenQuery({ ...planToSign(id), enabled: ready })
  const leave = () => router.backOr('/family/care-plans')

  const tellMissing = useEffectEvent(() =>
    Alert.alert('加载失败', MISSING, [{ text: '返回', onPress: leave }]),
  )
  const isMissing = query.data === null
  useEffect(() => {
    if (isMissing) tellMissing()
  }, [isMissing])

  if (!ready) return <Screen />
  return (
    <Screen>
      <PageHeader title="签字确认" fallback="/family/care-plans" />
      <ScrollView contentContainerClassName="gap-3 px-4 pt-2 pb-8">
        <QueryView query={query}>
          {(plan) =>
            plan ? (
              // Ink and tick belong to one version: the next one begins with neither.
              <SignOff key={`${plan.id} ${plan.version}`} plan={plan} onLeave={leave} />
            ) : (
              <EmptyView icon="file-circle-question" text={MISSING} />
            )
          }
        </QueryView>
      </ScrollView>
    </Screen>
  )
}

function SignOff({ plan, onLeave }: { plan: CarePlanDetail; onLeave: () => void }) {
  const router = useSafeRouter()
  const pad = useRef<SignatureHandle>(null)
  const [hasInk, setInk] = useState(false)
  const [isAgreed, setAgreed] = useState(false)
  const [isSigned, setSigned] = useState(false)
  const sign = useAction(
    async () => {
      const picture = await pad.current?.toDataURL()
      if (picture) await confirmPlan(plan, picture)
      return Boolean(picture)
    },
    {
      failed: { title: '签字失败', otherwise: '网络异常，请稍后重试' },
      onDone(isSent) {
        if (!isSent) return void showAlert('签名导出失败', '请重新签名后再试')
        setSigned(true)
        Alert.alert(
          '签字成功',
          '护理计划已确认，平台与护理员将同步可见。计划内的服务仍需您预约上门，已预约的不用重复预约',
          [
            { text: '好的', onPress: onLeave },
            { text: '去预约', onPress: () => router.replace('/family/services') },
          ],
        )
      },
    },
  )

  const isNeedless = plan.status !== 'pending_confirm' && !isSigned && !sign.isBusy
  const turnBack = useEffectEvent(() => {
    // A dialog would close with the screen, unread.
    safeToast('info', '无需签字', '该计划当前状态无需签字确认，如需变更请联系平台调整')
    onLeave()
  })
  useEffect(() => {
    if (isNeedless) turnBack()
  }, [isNeedless])

  if (isNeedless) return null
  return (
    <>
      <PlanText plan={plan} />
      <Text role="heading" className="text-lead font-bold">
        手写签名
      </Text>
      <SignaturePad ref={pad} onInkChange={setInk} />
      <View
        className={`rounded-xl border px-3 ${
          isAgreed ? 'border-brand bg-brand-soft' : 'border-line bg-surface'
        }`}
      >
        <Checkbox label="本人已阅读并确认上述护理计划" checked={isAgreed} onChange={setAgreed} />
      </View>
      <Text className="text-center text-caption text-muted">
        签字仅用于本护理计划的确认存档，不替代医保法定文书；计划调整后将重新发起签字确认
      </Text>
      <Button
        label="提交签字确认"
        disabled={!isAgreed || !hasInk || isSigned}
        busy={sign.isBusy}
        onPress={() => void sign.run()}
      />
      <MissingForSignature hasInk={hasInk} isAgreed={isAgreed} />
    </>
  )
}

function PlanText({ plan }: { plan: CarePlanDetail }) {
  const { elderName, planMonth, version, totalTimes, totalHours, createdByName } = plan
  return (
    <Card className="gap-1.5">
      <Text role="heading" className="text-lead font-bold">
        {`${elderName || '老人'} · ${planMonth} 月度护理计划（v${version}）`}
      </Text>
      <Text className="mb-1 border-b border-line pb-2.5 text-caption text-muted">
        {`计划 ${totalTimes} 次/月 · 共 ${planHours(totalHours)} 小时 · 制定：${createdByName || '平台'}`}
      </Text>
      {plan.items.map((item) => (
        <Text key={item.id}>{itemLine(item)}</Text>
      ))}
      {plan.remark ? <Text>备注：{plan.remark}</Text> : null}
      {plan.compliance?.note ? (
        <Text className="text-caption text-muted">{plan.compliance.note}</Text>
      ) : null}
    </Card>
  )
}
