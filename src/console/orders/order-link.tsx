import { Button } from '@/console/kit'
import { usePageLink } from '@/console/shell'

// What is said or decided of an order leads to its page, if the account may open that.

export function useOrderLink() {
  const linkTo = usePageLink()
  return (id?: number) => (id ? linkTo('/admin/order-detail', { id }) : undefined)
}

export function OrderLink({ id, label = '查看订单' }: { id?: number; label?: string }) {
  const link = useOrderLink()(id)
  return link ? <Button kind="text" label={label} {...link} /> : null
}
