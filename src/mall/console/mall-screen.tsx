import { useState } from 'react'
import { InboxPanel, InboxTopEntry } from '@/console/inbox'
import { ConsolePage, Tabs, useList } from '@/console/kit'
import { useScreenQuery } from '@/core/query/use-screen-query'
import { useMallDesk, usePageMemory } from './mall-desk'
import { categoryList, mallOrderList, productList, reviewList } from './mall-requests'
import type { ReviewStatus } from './mall-types'
import { OrdersTab } from './orders/orders-tab'
import { ProductsTab } from './products/products-tab'
import { ReviewTab } from './review/review-tab'

type TabKey = 'orders' | 'products' | 'review'

/**
 * The mall's desk. It holds the lists of all its tabs, so that a change of tab loses no filter and
 * reads nothing.
 */
export function AdminMallScreen() {
  const { isHq } = useMallDesk()
  const [chosen, setTab] = useState<TabKey>('orders')
  const tab = chosen === 'review' && !isHq ? 'orders' : chosen
  const memory = usePageMemory()

  const orders = useList(mallOrderList, { status: '' })
  const products = useList(productList, { category: '', status: '', keyword: '' })
  const categories = useScreenQuery({ ...categoryList, select: ({ list }) => list })
  const reviewsOfHq = (filter: { review: ReviewStatus }) => ({
    ...reviewList(filter),
    enabled: isHq,
  })
  const reviews = useList(reviewsOfHq, { review: 'pending' as ReviewStatus })
  const waiting = useScreenQuery(reviewsOfHq({ review: 'pending' })).data?.list.length

  return (
    <ConsolePage title="商城管理" beside={<InboxTopEntry boardKey="mall" label="商城消息" />}>
      <Tabs<TabKey>
        label="商城管理"
        value={tab}
        onChange={setTab}
        tabs={[
          { key: 'orders', label: '订单与发货' },
          { key: 'products', label: '商品管理' },
          isHq && { key: 'review', label: `商品资质审核${waiting ? ` (${waiting})` : ''}` },
        ]}
      >
        {tab === 'orders' ? (
          <OrdersTab list={orders} status={orders.filter('status')} />
        ) : tab === 'products' ? (
          <ProductsTab list={products} categories={categories} memory={memory} />
        ) : (
          <ReviewTab list={reviews} review={reviews.filter('review')} />
        )}
      </Tabs>
      <InboxPanel boardKey="mall" title="商城管理 · 消息接收区" />
    </ConsolePage>
  )
}
