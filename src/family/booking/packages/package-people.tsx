import { useSafeRouter } from '@/core/router/safe-router'
import { AddressChoice } from '../address-choice'
import { EmptyRecord } from '../checkout/empty-record'
import { Section } from '../checkout/section'
import { ElderChips } from '../elder-chips'
import type { PackageOrder } from './use-package-order'

type Props = { order: PackageOrder }

/** Who is cared for. */
export function PackageElder({ order: { elders, form, change, isReadingRecords } }: Props) {
  const router = useSafeRouter()
  return (
    <Section title="服务老人">
      {elders.length === 0 ? (
        <EmptyRecord
          isLoading={isReadingRecords}
          icon="heart"
          text="还没有老人档案，点击去建档"
          onPress={() => router.push('/family/elders')}
        />
      ) : (
        <ElderChips
          label="服务老人"
          elders={elders}
          value={form.elderId}
          onChange={(elderId) => change({ elderId })}
        />
      )}
    </Section>
  )
}

/** Where the caregiver comes to. */
export function PackageAddress({ order: { addresses, form, change, isReadingRecords } }: Props) {
  const router = useSafeRouter()
  return (
    <Section title="服务地址">
      {addresses.length === 0 ? (
        <EmptyRecord
          isLoading={isReadingRecords}
          icon="location-dot"
          text="还没有服务地址，点击去添加（需绑定片区）"
          onPress={() => router.push('/family/addresses')}
        />
      ) : (
        <AddressChoice
          addresses={addresses}
          value={form.addressId}
          onChange={(addressId) => change({ addressId })}
        />
      )}
    </Section>
  )
}
