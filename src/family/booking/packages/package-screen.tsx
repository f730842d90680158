import { useRef } from 'react'
import { ScrollView, View } from 'react-native'
import { apiErrorText } from '@/core/api/api'
import { fmtMoney } from '@/core/format/format'
import { asId, asOneOf } from '@/core/router/params'
import { useSafeRouter, useSafeSearchParams } from '@/core/router/safe-router'
import { Button } from '@/core/ui/button'
import { Card } from '@/core/ui/card'
import { Field } from '@/core/ui/field'
import { Screen } from '@/core/ui/screen'
import { EmptyView, ErrorView, SkeletonCards } from '@/core/ui/state-views'
import { Text } from '@/core/ui/text'
import { PageHeader } from '@/session/page-header'
import { Agreements } from '../checkout/agreements'
import { BookingSection } from '../checkout/booking-section'
import { PriceBar } from '../price-bar'
import { ModeChoice, PackageCard, PackageItems } from './package-about'
import { PackageAddress, PackageElder } from './package-people'
import { FirstVisit, VisitPlan } from './package-schedule'
import { type PackageOrder, usePackageOrder } from './use-package-order'

// The list of monthly packages leads to a month.
const PARAMS = { id: asId, mode: asOneOf('monthly') }

/** One package with the form that orders it. */
export function FamilyPackageScreen() {
  const { id, mode } = useSafeSearchParams(PARAMS)
  const page = useRef<ScrollView>(null)
  // The agreements stand at the end of the page.
  const order = usePackageOrder(id, mode, () => page.current?.scrollToEnd())
  return (
    <Screen safeAreaEdges={['top', 'left', 'right']}>
      <PageHeader title="包月套餐" fallback="/family/packages" />
      <ScrollView ref={page} contentContainerClassName="gap-4 px-4 pt-1 pb-8">
        <Content order={order} />
      </ScrollView>
      {order.isMissing || order.offer.error ? null : <OrderBar order={order} />}
    </Screen>
  )
}

function Content({ order }: { order: PackageOrder }) {
  const router = useSafeRouter()
  const { pack, plan, offer, change } = order
  if (order.isMissing) {
    return (
      <EmptyView icon="box-open" text="套餐不存在或已下架">
        <View className="w-48">
          <Button label="返回首页" onPress={() => router.backOr('/')} />
        </View>
      </EmptyView>
    )
  }
  if (offer.error) {
    return <ErrorView text={apiErrorText(offer.error)} onRetry={() => void offer.refetch()} />
  }
  if (!pack || !plan) {
    return (
      <>
        <Card>
          <Text className="text-title font-bold">加载中…</Text>
        </Card>
        <SkeletonCards />
      </>
    )
  }
  return (
    <>
      <PackageCard pack={pack} plan={plan} />
      <ModeChoice pack={pack} plan={plan} onChange={(mode) => change({ mode })} />
      {pack.notice ? (
        <BookingSection title="重要须知">
          <Card>
            <Text>{pack.notice}</Text>
          </Card>
        </BookingSection>
      ) : null}
      <PackageItems pack={pack} plan={plan} />
      <PackageElder order={order} />
      <PackageAddress order={order} />
      <FirstVisit order={order} />
      {plan.isMonthly ? <VisitPlan order={order} visits={plan.visits} /> : null}
      <Card>
        <Field
          label="老人身体状况描述（必填）"
          multiline
          value={order.form.condition}
          onChangeText={(condition) => change({ condition })}
          placeholder="请描述老人身体状况、慢病/用药/行动能力等，将随订单同步给上门护理员"
        />
      </Card>
      <Agreements order={order} isMedical={plan.isMedical} medicalNote="（套餐含医疗护理项目）" />
    </>
  )
}

function OrderBar({ order }: { order: PackageOrder }) {
  const { pack, plan, isReady, isSubmitting, handleSubmit } = order
  const name = pack?.local_name || pack?.name || '加载中…'
  return (
    <PriceBar
      text={`${name} · ${plan?.isMonthly ? `包月共${plan.visits}次` : '单次服务'}`}
      price={plan ? `¥${fmtMoney(plan.total)}` : ' '}
    >
      <Button
        label={isSubmitting ? '提交中…' : '提交订单'}
        busy={isSubmitting}
        disabled={!isReady || !plan || plan.isOffSale}
        onPress={handleSubmit}
      />
    </PriceBar>
  )
}
