import { useState } from 'react'
import { InboxPanel, InboxTopEntry } from '@/console/inbox'
import { asFilter, ConsolePage, Tabs, useList } from '@/console/kit'
import { useScreenQuery } from '@/core/query/use-screen-query'
import { asOneOf } from '@/core/router/params'
import { useSafeSearchParams } from '@/core/router/safe-router'
import { useMallDesk, usePageMemory } from './mall-desk'
import { categoryList, mallOrderList, productList, reviewList } from './mall-requests'
import type { ReviewStatus } from './mall-types'
import { OrdersTab } from './orders/orders-tab'
import { ProductsTab } from './products/products-tab'
import { ReviewTab } from './review/review-tab'

type TabKey = 'orders' | 'products' | 'review'

const PARAMS = { tab: asOneOf('review'), order: asFilter }

/**
 * The mall's desk. It holds the lists of all its tabs, so that a change of tab loses no filter and
 * reads nothing.
 */
export function AdminMallScreen() {
  const { isHq } = useMallDesk()
  const linked = useSafeSearchParams(PARAMS)
  const [chosen, setTab] = useState<TabKey>(linked.tab ?? 'orders')
  // A city reads among its products what has become of one.
  const tab = chosen === 'review' && !isHq ? 'products' : chosen
  const memory = usePageMemory()

  const orders = useList(mallOrderList, { status: '', order: linked.order })
  const products = useList(productList, { category: '', status: '', keyword: '' })
  const categories = useScreenQuery({ ...categoryList, select: ({ list }) => list })
  const reviewsOf = (filter: { review: ReviewStatus }) => ({
    ...reviewList(filter),
    enabled: isHq,
  })
  const reviews = useList(reviewsOf, { review: 'pending' as ReviewStatus })
  const waiting = useScreenQuery(reviewsOf({ review: 'pending' })).data?.list.length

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
          <OrdersTab
            list={orders}
            status={orders.filter('status')}
            linked={orders.filter('order')}
          />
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
