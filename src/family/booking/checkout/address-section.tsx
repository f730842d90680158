import { QueryView } from '@/core/query/query-view'
import { useSafeRouter } from '@/core/router/safe-router'
import { AddressChoice } from '../address-choice'
import { BookingSection } from './booking-section'
import { EmptyRecord, RecordSkeleton } from './empty-record'
import type { Booking } from './use-booking'

/** Asks where the caregiver comes to. */
export function AddressSection({ booking }: { booking: Booking }) {
  const { form, change } = booking
  const router = useSafeRouter()
  const manage = () => router.push('/family/addresses')
  return (
    <BookingSection title="服务地址" action={{ label: '管理地址', onPress: manage }}>
      <QueryView inline query={booking.addresses} loading={<RecordSkeleton />}>
        {(addresses) =>
          addresses.length === 0 ? (
            <EmptyRecord
              icon="location-dot"
              text="暂无地址，点击添加（需绑定服务片区）"
              onPress={manage}
            />
          ) : (
            <AddressChoice
              addresses={addresses}
              value={form.addressId}
              onChange={(addressId) => change({ addressId, isAddressChosen: true })}
              onEdit={manage}
              withAreaName
            />
          )
        }
      </QueryView>
    </BookingSection>
  )
}
