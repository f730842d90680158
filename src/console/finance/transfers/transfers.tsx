import {
  Button,
  type Column,
  FailureNotice,
  Field,
  FormDialog,
  fmtAmount,
  isPositive,
  Line,
  MoneyField,
  PlainTable,
  Section,
  useOpened,
} from '@/console/kit'
import { useInspect, useMay } from '@/console/shell'
import { SETTLERS } from '@/console/shell/rights'
import { useForm } from '@/core/form/use-form'
import { fmtDateTime } from '@/core/format/format'
import { useAction } from '@/core/query/use-action'
import { useScreenQuery } from '@/core/query/use-screen-query'
import {
  type AwaitedTransfer,
  bookTransfer,
  EMPTY_TRANSFER,
  missTransfer,
  transferList,
} from './transfer-requests'

const COLUMNS: Column<AwaitedTransfer>[] = [
  {
    title: '待转账订单',
    width: 260,
    main: true,
    cell: ({ order_no, city_name, is_overdue }) => (
      <>
        <Line strong>{order_no}</Line>
        <Line quiet tone={is_overdue ? 'danger' : 'muted'}>
          {is_overdue ? '预约时间已过或名额已满，请核对是否到账' : city_name}
        </Line>
      </>
    ),
  },
  { title: '应付', width: 110, align: 'end', cell: ({ due }) => fmtAmount(due) },
  { title: '下单时间', width: 146, cell: ({ created_at }) => fmtDateTime(created_at) },
]

/** The button that books a bank transfer, and `Transfers`, the orders that wait for one. */
export function BookTransfer() {
  const dialog = useOpened<typeof EMPTY_TRANSFER>()
  if (!useMayBook()) return null
  return (
    <>
      <Button label="确认到账" onPress={() => dialog.open(EMPTY_TRANSFER)} />
      {dialog.item && <TransferDialog start={dialog.item} onClose={dialog.close} />}
    </>
  )
}

function useMayBook() {
  const may = useMay()(SETTLERS)
  const seesAccount = useScreenQuery(transferList).data?.sees_account
  return !useInspect().isReadonly && may && seesAccount
}

export function Transfers() {
  const list = useScreenQuery(transferList)
  const awaited = list.data?.awaited ?? []
  const dialog = useOpened<typeof EMPTY_TRANSFER>()
  const mayBook = useMayBook()
  const miss = useAction(missTransfer, {
    confirm: ({ order_no }) => ({
      title: '确认未收到转账？',
      text: `订单 ${order_no} 将取消并通知家属`,
      yes: '未到账，取消订单',
      danger: true,
    }),
    done: '订单已取消',
    failed: '操作失败',
  })
  if (awaited.length === 0) return <FailureNotice query={list} title="待转账订单加载失败" />
  return (
    <Section title="等待银行转账">
      <PlainTable
        label="等待银行转账"
        columns={COLUMNS}
        rows={awaited}
        actionsWidth={150}
        actions={
          mayBook
            ? (row) => [
                {
                  label: '确认到账',
                  onPress: () =>
                    dialog.open({ orderNo: row.order_no, amount: String(row.due), reference: '' }),
                },
                { label: '未到账', kind: 'danger', onPress: () => miss.run(row) },
              ]
            : undefined
        }
      />
      {dialog.item && <TransferDialog start={dialog.item} onClose={dialog.close} />}
    </Section>
  )
}

const errorsOf = ({ orderNo, amount, reference }: typeof EMPTY_TRANSFER) => ({
  orderNo: orderNo.trim() ? undefined : '请填写订单号',
  amount: isPositive(amount) ? undefined : '请填写到账金额',
  reference: reference.trim() ? undefined : '请填写银行流水号',
})

type Props = { start: typeof EMPTY_TRANSFER; onClose: () => void }

function TransferDialog({ start, onClose }: Props) {
  const form = useForm(start, errorsOf)
  const book = useAction(bookTransfer, {
    done: ({ isPaid }) =>
      isPaid
        ? '已确认到账，订单已支付'
        : {
            title: '款项已登记，订单未支付',
            text: '订单已结束或金额不符，款项已登记退回，请从收款账户原路转回',
            toast: false,
          },
    failed: '登记失败',
    onDone: onClose,
  })
  return (
    <FormDialog
      title="确认到账"
      form={form}
      submit={{ label: '确认到账', busy: book.isBusy, onPress: () => form.submit(book.run) }}
      onClose={onClose}
    >
      <Field required label="订单号" {...form.text('orderNo')} />
      <MoneyField required label="到账金额" {...form.text('amount')} />
      <Field required label="银行流水号" maxLength={60} {...form.text('reference')} />
    </FormDialog>
  )
}
