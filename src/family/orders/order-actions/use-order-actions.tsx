import { type ReactNode, useState } from 'react'
import { refusalText } from '@/core/api/api'
import { Alert, confirmAsync } from '@/core/dialogs/dialog-bus'
import { safeToast } from '@/core/toast/toast'
import { lazyPart } from '@/core/ui/lazy-part'
import { useSending } from '@/core/use-sending'
import type { ServiceOrder } from '@/domain/orders/service-order'
import type { ShownOrder } from '../order-detail/use-order-detail'
import { refundUndone } from './action-requests'

/** What the family asks of the platform about an order. */
export type OrderAction = 'cancel' | 'reschedule' | 'askForRefund' | 'refundUndone' | 'complain'

export interface OrderActions {
  begin: Record<OrderAction, () => void>
  /** One of them is under way. */
  isSending: boolean
  /** The open form, above the screen. */
  sheet: ReactNode
}

export type SheetName = 'cancel' | 'refund' | 'complaint' | 'reschedule'

export interface SheetProps {
  /** As it is now, not as it was when the sheet opened. */
  order: ServiceOrder
  isSending: boolean
  /** Sends a request, tells what came of it and, if that is good, closes the sheet. */
  ask: (request: () => Promise<unknown>, told: Told) => void
  onClose: () => void
}

interface Told {
  /** Title and text. */
  done?: [string, string]
  failed?: string
  inToast?: boolean
}

const OrderSheet = lazyPart(async () => (await import('./order-sheets')).OrderSheet)

export function useOrderActions({ order, reload }: ShownOrder): OrderActions {
  const [open, setOpen] = useState<SheetName>()
  const { isSending, send } = useSending()

  const ask: SheetProps['ask'] = (request, { done, failed = '提交失败', inToast }) =>
    void send(async () => {
      const tell = (type: 'success' | 'error', title: string, text: string) =>
        inToast ? safeToast(type, title, text) : Alert.alert(title, text)
      try {
        await request()
      } catch (error) {
        return tell('error', failed, refusalText(error))
      }
      // Another one may have been opened meanwhile.
      setOpen((now) => (now === open ? undefined : now))
      if (done) tell('success', ...done)
      await reload()
    })

  function doCancel() {
    if (order.cancel_request?.status === 'pending') {
      return Alert.alert('审核中', '您已提交取消申请，正在等待平台审核，请耐心等待')
    }
    setOpen('cancel')
  }

  async function openComplaint() {
    const notice = '提交后平台客服将在 48 小时内联系您，请确保联系方式畅通。确认继续？'
    if (await confirmAsync('提交投诉', notice, '继续', '暂不提交')) setOpen('complaint')
  }

  return {
    begin: {
      cancel: doCancel,
      reschedule: () => setOpen('reschedule'),
      askForRefund: () => setOpen('refund'),
      refundUndone: () =>
        ask(() => refundUndone(order.id), {
          done: ['已确认', '退款申请已提交，等待平台审核打款'],
          failed: '操作失败',
        }),
      complain: () => void openComplaint(),
    },
    isSending,
    sheet: open && (
      <OrderSheet
        name={open}
        order={order}
        isSending={isSending}
        ask={ask}
        onClose={() => setOpen(undefined)}
      />
    ),
  }
}
