import { useRef, useState } from 'react'
import { ScrollView } from 'react-native'
import { apiErrorText } from '@/core/api/api'
import { Card } from '@/core/ui/card'
import { Gradually } from '@/core/ui/gradually'
import { Screen } from '@/core/ui/screen'
import { ErrorView } from '@/core/ui/state-views'
import { Text } from '@/core/ui/text'
import { PageHeader } from '@/session/page-header'
import { AddressSection } from './address-section'
import { Agreements } from './agreements'
import { Hint } from './booking-section'
import { CostCard } from './cost-card'
import { CountSection } from './count-section'
import { ElderSection } from './elder-section'
import { HospitalCard, MedicalCard } from './medical-card'
import { ModeSection, TimeSection } from './schedule-section'
import { ServiceDetails } from './service-details'
import { ServicePicker } from './service-picker'
import { SpecCards } from './spec-cards'
import { SpecSheet } from './spec-sheet'
import { SubmitBar } from './submit-bar'
import { useBooking } from './use-booking'
import { useDetour } from './use-detour'
import { useSubmit } from './use-submit'

const TITLE = '预约上门服务'

/** From the chosen services to an order at the server's price. */
export function FamilyBookingScreen() {
  const booking = useBooking()
  useDetour(booking)
  const page = useRef<ScrollView>(null)
  const [specItemId, setSpecItemId] = useState<number | null>(null)
  const { isSubmitting, handleSubmit } = useSubmit(booking, {
    openSpecs: setSpecItemId,
    showAgreements: () => page.current?.scrollToEnd(),
  })

  const { error, refetch } = booking.offer
  if (error) {
    return (
      <Screen>
        <PageHeader title={TITLE} />
        <ErrorView text={apiErrorText(error)} onRetry={() => void refetch()} />
      </Screen>
    )
  }
  return (
    <Screen safeAreaEdges={['top', 'left', 'right']}>
      <PageHeader title={TITLE} />
      <ScrollView ref={page} contentContainerClassName="gap-4 px-4 pt-1 pb-8">
        <Gradually first={4}>
          <ServicePicker booking={booking} />
          <HospitalCard booking={booking} />
          <ElderSection booking={booking} />
          <AddressSection booking={booking} />
          <ModeSection booking={booking} />
          <TimeSection booking={booking} />
          <CountSection booking={booking} />
          <SpecCards booking={booking} onOpen={setSpecItemId} />
          {booking.remark ? (
            <Card className="gap-1">
              <Text className="font-semibold">备注</Text>
              <Text>{booking.remark}</Text>
              <Hint>随订单同步给上门人员</Hint>
            </Card>
          ) : null}
          <ServiceDetails items={booking.picker.selected} />
          <MedicalCard booking={booking} />
          <CostCard booking={booking} />
          <Agreements order={booking} isMedical={booking.needs.isMedical} />
        </Gradually>
      </ScrollView>
      <SubmitBar booking={booking} isSubmitting={isSubmitting} onSubmit={handleSubmit} />
      {specItemId === null ? null : (
        <SpecSheet booking={booking} itemId={specItemId} onClose={() => setSpecItemId(null)} />
      )}
    </Screen>
  )
}
