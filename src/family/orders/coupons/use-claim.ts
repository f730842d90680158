import { useRef, useState } from 'react'
import { messageOf } from '@/core/api/api'
import { queryClient } from '@/core/query/query-client'
import { safeToast } from '@/core/toast/toast'
import { claimCoupon, familyCoupons } from './coupon-requests'

/** Claims for the whole screen: its sheet may be closed and opened again before one has ended. */
export function useClaim() {
  const running = useRef(new Set<number>())
  /** The one that was begun last. */
  const [claiming, setClaiming] = useState<number>()

  async function claim(id: number) {
    // Some can be claimed several times: a second press must not do that.
    if (running.current.has(id)) return
    running.current.add(id)
    setClaiming(id)
    try {
      await claimCoupon(id)
      safeToast('success', '领取成功')
      // The family's own ones, and those that are left.
      await queryClient.refetchQueries({ queryKey: familyCoupons.queryKey, type: 'active' })
    } catch (error) {
      safeToast('error', messageOf(error, '领取失败，请稍后重试'))
    } finally {
      running.current.delete(id)
      setClaiming(undefined)
    }
  }

  return { claiming, claim }
}
