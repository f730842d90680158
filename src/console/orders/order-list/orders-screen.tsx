import { type InboxMessage, InboxPanel, InboxTopEntry } from '@/console/inbox'
import {
  asFilter,
  Chips,
  ConsolePage,
  FailureNotice,
  FilterBar,
  Notice,
  pageNumbers,
  ReasonDialog,
  SearchField,
  Table,
  useHighlight,
  useList,
  useOpened,
} from '@/console/kit'
import { consolePath, useDelegate, useInspect, useMay, usePageLink } from '@/console/shell'
import { DISPATCHERS } from '@/console/shell/rights'
import { getApiNamespace } from '@/core/api/api'
import { useAction } from '@/core/query/use-action'
import { useScreenQuery } from '@/core/query/use-screen-query'
import { asId } from '@/core/router/params'
import { useSafeRouter, useSafeSearchParams } from '@/core/router/safe-router'
import { cancelOrder, openedCities, orderList, reassignOrder } from '../order-requests'
import type { OrderRow } from '../order-types'
import { DispatchDialog } from './dispatch-dialog'
import { ORDER_COLUMNS } from './order-columns'
import { cityChoices, gatesOf, STATUS_CHOICES } from './order-row'
import { useLinkedOrder } from './use-linked-order'

const PARAMS = { status: asFilter, orderId: asId }

export function AdminOrdersScreen() {
  const linkTo = usePageLink()
  const router = useSafeRouter()
  const { status, orderId } = useSafeSearchParams(PARAMS)
  const may = { isReadonly: useInspect().isReadonly, canDispatch: useMay()(DISPATCHERS) }
  const opened = useScreenQuery(openedCities)
  const cities = cityChoices(useDelegate(), getApiNamespace() === 'branch', opened.data)
  const list = useList(orderList, { status, keyword: '', cityId: cities[0].key })
  const { highlighted, highlight } = useHighlight()
  const dispatching = useOpened<OrderRow>()
  const cancelling = useOpened<OrderRow>()
  const reassign = useAction(reassignOrder, {
    confirm: ({ order_no, caregiver_name }) => ({
      title: '调度改派',
      text: `确认将订单 ${order_no} 改派？原护理员 ${caregiver_name ?? ''} 将释放，订单回到派单池。`,
      yes: '确认改派',
      danger: true,
    }),
    done: (_, { order_no }) => ({ title: '已改派', text: `订单 ${order_no} 已回到派单池` }),
    failed: '改派失败',
  })

  const detailOf = (id: number) => linkTo('/admin/order-detail', { id })
  const openDetail = (id: number) => detailOf(id)?.onPress()
  // The order takes the list's place: the way back leads to where the link was, and a reload of a
  // list opens nothing.
  const missingId = useLinkedOrder(orderId, (id) =>
    router.replace(consolePath('/admin/order-detail'), { id }),
  )

  // An order that another page or filter of the list has opens by itself.
  function locate(message: InboxMessage) {
    const id = asId(message.orderId)
    if (!id) return
    if (list.rows?.some((order) => order.id === id)) highlight(id)
    else openDetail(id)
  }

  return (
    <ConsolePage
      title="订单调度"
      beside={<InboxTopEntry boardKey="order" label="订单消息" onLocateFirst={locate} />}
    >
      {missingId ? <Notice tone="danger">未找到订单 {missingId}</Notice> : null}
      <FilterBar>
        <SearchField placeholder="搜索订单号/手机号/老人姓名" {...list.filter('keyword')} />
        <Chips label="城市" choices={cities} {...list.filter('cityId')} />
        <Chips label="状态" choices={STATUS_CHOICES} {...list.filter('status')} />
      </FilterBar>
      <FailureNotice query={opened} unless={list.query} title="城市列表加载失败" />
      <Table
        label="订单"
        list={list}
        columns={ORDER_COLUMNS}
        highlighted={highlighted}
        empty="暂无符合条件的订单"
        failure="订单加载失败"
        pager={(at) => at.total > 0 && [`共 ${at.total} 条`, pageNumbers(at)]}
        actionsWidth={168}
        actions={(order) => {
          const gates = gatesOf(order, may)
          const detail = detailOf(order.id)
          return [
            gates.dispatch && { label: '手动派单', onPress: () => dispatching.open(order) },
            gates.reassign && {
              label: '改派',
              busy: reassign.input?.id === order.id,
              disabled: reassign.isBusy,
              onPress: () => reassign.run(order),
            },
            gates.cancel && {
              label: '取消',
              kind: 'danger',
              onPress: () => cancelling.open(order),
            },
            detail && { label: '详情', ...detail },
          ]
        }}
      />
      <InboxPanel boardKey="order" title="订单调度 · 消息接收区" />
      {dispatching.item && <DispatchDialog order={dispatching.item} onClose={dispatching.close} />}
      {cancelling.item && <CancelDialog order={cancelling.item} onClose={cancelling.close} />}
    </ConsolePage>
  )
}

function CancelDialog({ order, onClose }: { order: OrderRow; onClose: () => void }) {
  const cancel = useAction((reason: string) => cancelOrder(order.id, reason), {
    done: { title: '已取消', text: `订单 ${order.order_no} 已取消` },
    failed: '取消失败',
    onDone: onClose,
  })
  return (
    <ReasonDialog
      title="调度取消订单"
      question={`确认取消订单 ${order.order_no}？请输入取消原因：`}
      cancelLabel="暂不取消"
      submit={{ label: '确认取消', kind: 'destructive', busy: cancel.isBusy }}
      onSubmit={cancel.run}
      onClose={onClose}
    />
  )
}
