import { useAction } from '@/core/query/use-action'
import { findNobody, refuseRecording } from './trip-requests'
import { type Trip, useLeave } from './use-trip'

type Words = Record<'title' | 'text' | 'yes' | 'told', string>

/** Ends a trip at a door behind which no service can begin, and leaves the screen. */
function useLeaveDoor(
  { order, noteGivenBack }: Trip,
  tell: (id: number) => Promise<unknown>,
  { told, ...question }: Words,
) {
  const leave = useLeave()
  return useAction(() => tell(order.id), {
    confirm: { ...question, no: '再想想' },
    // Read again, an order that is no longer hers would take the screen before that is left.
    reload: false,
    done: { title: '已告知家属和平台', text: told, toast: true },
    failed: '提交失败',
    onDone() {
      noteGivenBack()
      leave()
    },
  })
}

export const useNobodyHome = (trip: Trip) =>
  useLeaveDoor(trip, findNobody, {
    title: '无人应门？',
    text: '请先敲门并电话联系家属。确认后您可以离开，不扣分；平台会请家属改期或取消',
    yes: '确认无人应门',
    told: '本单无需再等，不扣分',
  })

export const useRefusedRecording = (trip: Trip) =>
  useLeaveDoor(trip, refuseRecording, {
    title: '家属不同意录音？',
    text: '请先向家属说明录音的用途。确认后本单取消，款项全部退还家属，您不扣分；平台会向家属核实',
    yes: '确认不同意',
    told: '本单已取消，不扣分',
  })
