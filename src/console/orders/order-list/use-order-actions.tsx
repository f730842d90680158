import { type Action, ReasonDialog, useOpened } from '@/console/kit'
import { useMayWrite, usePageLink } from '@/console/shell'
import { DISPATCHERS } from '@/console/shell/rights'
import { ApiError } from '@/core/api/api'
import { useAction } from '@/core/query/use-action'
import { cancelOrder, reassignOrder } from '../order-requests'
import type { OrderBasics } from '../order-types'
import { DispatchDialog } from './dispatch-dialog'
import { afterRelease, cancelNote, gatesOf } from './order-row'

/** What dispatchers do to an order, from the list and from its own page alike. */
export function useOrderActions() {
  const mayDispatch = useMayWrite()(DISPATCHERS)
  const linkTo = usePageLink()
  const dispatching = useOpened<OrderBasics>()
  const cancelling = useOpened<OrderBasics>()
  const reassign = useAction(reassignOrder, {
    confirm: (order) => ({
      title: '调度改派',
      text: `确认将订单 ${order.order_no} 改派？原护理员 ${order.caregiver_name ?? ''} 将释放，${afterRelease(order)}。`,
      yes: '确认改派',
      danger: true,
    }),
    done: (_, { order_no, hour_passed, day_passed }) => ({
      title: '已改派',
      text: `订单 ${order_no} ${day_passed ? '待家属改期或取消' : hour_passed ? '待手动派单' : '已回到派单池'}`,
    }),
    failed: '改派失败',
  })

  function actionsOn(order: OrderBasics): (Action | false | undefined)[] {
    const gates = gatesOf(order, mayDispatch)
    const review = linkTo('/admin/order-cancel-requests', { orderId: order.id })
    return [
      gates.review && review && { label: '审核取消', ...review },
      gates.dispatch && { label: '手动派单', onPress: () => dispatching.open(order) },
      gates.reassign && {
        label: '改派',
        busy: reassign.input?.id === order.id,
        disabled: reassign.isBusy,
        onPress: () => reassign.run(order),
      },
      gates.cancel && { label: '取消', kind: 'danger', onPress: () => cancelling.open(order) },
    ]
  }

  return {
    actionsOn,
    dialogs: (
      <>
        {dispatching.item && (
          <DispatchDialog order={dispatching.item} onClose={dispatching.close} />
        )}
        {cancelling.item && <CancelDialog order={cancelling.item} onClose={cancelling.close} />}
      </>
    ),
  }
}

function CancelDialog({ order, onClose }: { order: OrderBasics; onClose: () => void }) {
  const cancel = useAction((reason: string) => cancelOrder(order, reason), {
    done: { title: '已取消', text: `订单 ${order.order_no} 已取消` },
    failed(error) {
      // The dialog closes when the order has changed since: the page below shows how.
      if (error instanceof ApiError && error.status === 409) onClose()
      return { title: '取消失败', otherwise: '请重试' }
    },
    onDone: onClose,
  })
  return (
    <ReasonDialog
      title="调度取消订单"
      question={`确认取消订单 ${order.order_no}？请输入取消原因：`}
      about={cancelNote(order)}
      cancelLabel="暂不取消"
      submit={{ label: '确认取消', kind: 'destructive', busy: cancel.isBusy }}
      onSubmit={cancel.run}
      onClose={onClose}
    />
  )
}
