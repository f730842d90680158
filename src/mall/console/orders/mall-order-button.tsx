import { Button, Drawer, Facts, Loaded, useOpened } from '@/console/kit'
import { usePageLink } from '@/console/shell'
import { dedupeAddressText } from '@/core/format/address'
import { fmtYuan } from '@/core/format/format'
import { useScreenQuery } from '@/core/query/use-screen-query'
import { mallStatusOf } from '../../mall-order'
import { mallOrderById } from '../mall-requests'
import { itemsText } from './order-texts'

type Order = { id: number; order_no: string }

/** Shows an order of goods to whoever answers its family, also without the right to the mall's page. */
export function MallOrderButton({ order }: { order?: Order }) {
  const opened = useOpened<Order>()
  if (!order) return null
  return (
    <>
      <Button kind="text" label={`商城订单 ${order.order_no}`} onPress={() => opened.open(order)} />
      {opened.item && <MallOrderDrawer {...opened.item} onClose={opened.close} />}
    </>
  )
}

function MallOrderDrawer({ id, order_no, onClose }: Order & { onClose: () => void }) {
  const query = useScreenQuery(mallOrderById(id))
  const page = usePageLink()('/admin/mall', { order: id })
  return (
    <Drawer
      title={`商城订单 ${order_no}`}
      actions={[page && { label: '到商城管理处理', ...page }]}
      onClose={onClose}
    >
      <Loaded query={query}>
        {(order) => (
          <Facts
            facts={[
              { label: '状态', value: mallStatusOf(order).text },
              { label: '金额', value: fmtYuan(order.total_amount) },
              { label: '商品', value: itemsText(order), wide: true },
              { label: '买家备注', value: order.remark || '无', wide: true },
              {
                label: '收货人',
                value: `${order.receiver_name} ${order.receiver_phone}`,
                wide: true,
              },
              { label: '收货地址', value: dedupeAddressText(order.receiver_address), wide: true },
              { label: '快递单号', value: order.tracking_no || '未发货', wide: true },
            ]}
          />
        )}
      </Loaded>
    </Drawer>
  )
}
