import { useNavigation } from 'expo-router'
import { useAction } from '@/core/query/use-action'
import { useSafeRouter } from '@/core/router/safe-router'
import { useCurrentCity } from '@/device/city/current-city'
import { useCityId } from '@/device/city/service-city'
import { explainProblem } from '@/family/booking/place-order'
import { CLOSED_CITY } from '@/family/booking/problem'
import { useAuthGate } from '@/session/use-auth-gate'
import type { HousekeepingItem } from './housekeeping-item'
import { fetchProfiles, HOUSEKEEPING_CATEGORY } from './housekeeping-requests'
import { profileTypeOf } from './item-labels'

/** What is booked, and a wish that the family has said by its way here. */
type Booking = { itemId: number; remark?: string }

/**
 * The one way to book an item, wherever it is offered: care needs its elder, and other work what the
 * family has told of its home.
 */
export function useBookItem() {
  const router = useSafeRouter()
  const navigation = useNavigation()
  const { guardTrade } = useAuthGate('family')
  const { realCityUnauthorized } = useCurrentCity()
  const isServedElsewhere = useCityId() !== null

  // A list that cannot be read is no empty one: the family would describe its home a second time.
  const findProfile = useAction(({ type }: Booking & { type: string }) => fetchProfiles(type), {
    reload: false,
    failed: '档案加载失败',
    onDone([profile], { type, ...booking }) {
      if (!navigation.isFocused()) return
      const profileId = profile?.id
      if (profile && type !== 'repair_move') {
        router.push('/family/hk-booking', { ...booking, profileId })
      } else {
        router.push('/family/hk-profile', { ...booking, type, profileId })
      }
    },
  })

  async function book(item: HousekeepingItem, remark?: string) {
    if (!(await guardTrade('预约家政服务')) || !navigation.isFocused()) return
    if (realCityUnauthorized && !isServedElsewhere) return explainProblem(CLOSED_CITY, router)
    const booking = { itemId: item.id, remark }
    const type = profileTypeOf(item)
    const categoryId = item.category_id ?? HOUSEKEEPING_CATEGORY
    if (type) await findProfile.run({ ...booking, type })
    else if (item.archive_type === 'elder_care') {
      router.push('/family/booking', { ...booking, categoryId })
    } else router.push('/family/hk-booking', booking)
  }

  return { book, isBusy: findProfile.isBusy }
}
