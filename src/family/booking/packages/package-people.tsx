import { safeArray } from '@/core/format/safe'
import { QueryView } from '@/core/query/query-view'
import { useSafeRouter } from '@/core/router/safe-router'
import type { PackageItem } from '@/domain/catalog/service-package'
import { AddressChoice } from '../address-choice'
import { BookingSection } from '../checkout/booking-section'
import { EmptyRecord, RecordSkeleton } from '../checkout/empty-record'
import { PlanHint } from '../checkout/plan-hint'
import { ElderChips } from '../elder-chips'
import type { PackageOrder } from './use-package-order'

type Props = { order: PackageOrder }

/** Asks who is cared for. */
export function PackageElder({ order }: Props) {
  const router = useSafeRouter()
  const planned = safeArray<PackageItem>(order.pack?.items).filter((item) => item.planRequired)
  return (
    <BookingSection title="服务老人">
      <QueryView inline query={order.elders} loading={<RecordSkeleton />}>
        {(elders) =>
          elders.length === 0 ? (
            <EmptyRecord
              icon="heart"
              text="还没有老人档案，点击去建档"
              onPress={() => router.push('/family/elders')}
            />
          ) : (
            <ElderChips
              label="服务老人"
              elders={elders}
              value={order.form.elderId}
              onChange={order.chooseElder}
            />
          )
        }
      </QueryView>
      <PlanHint services={planned.map(({ name }) => name)} />
    </BookingSection>
  )
}

/** Asks where the caregiver comes to. */
export function PackageAddress({ order }: Props) {
  const router = useSafeRouter()
  return (
    <BookingSection title="服务地址">
      <QueryView inline query={order.addresses} loading={<RecordSkeleton />}>
        {(addresses) =>
          addresses.length === 0 ? (
            <EmptyRecord
              icon="location-dot"
              text="还没有服务地址，点击去添加（需绑定片区）"
              onPress={() => router.push('/family/addresses')}
            />
          ) : (
            <AddressChoice
              addresses={addresses}
              value={order.form.addressId}
              onChange={(addressId) => order.change({ addressId })}
            />
          )
        }
      </QueryView>
    </BookingSection>
  )
}
