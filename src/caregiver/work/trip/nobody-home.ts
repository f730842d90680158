import { useAction } from '@/core/query/use-action'
import { findNobody } from './trip-requests'
import { type Trip, useLeave } from './use-trip'

/** Ends a trip at a door that nobody opens, and leaves the screen. */
export function useNobodyHome({ order, noteGivenBack }: Trip) {
  const leave = useLeave()
  return useAction(() => findNobody(order.id), {
    confirm: {
      title: '无人应门？',
      text: '请先敲门并电话联系家属。确认后您可以离开，不扣分；平台会请家属改期或取消',
      yes: '确认无人应门',
    },
    // Read again, an order that is no longer hers would take the screen before that is left.
    reload: false,
    done: { title: '已告知家属和平台', text: '本单无需再等，不扣分', toast: true },
    failed: '提交失败',
    onDone() {
      noteGivenBack()
      leave()
    },
  })
}
