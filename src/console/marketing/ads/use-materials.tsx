import { FailureNotice } from '@/console/kit'
import { useScreenQuery } from '@/core/query/use-screen-query'
import type { Materials } from './ad-checks'
import { AD_TARGETS } from './ad-requests'

/** What ads can lead to, and the notices of what of it could not be read. */
export function useMaterials() {
  const article = useScreenQuery(AD_TARGETS.article)
  const product = useScreenQuery(AD_TARGETS.product)
  const service = useScreenQuery(AD_TARGETS.service)
  const materials: Materials = {
    article: article.data ?? [],
    product: product.data ?? [],
    service: service.data ?? [],
  }
  const failures = (
    <>
      <FailureNotice query={article} title="文章列表加载失败" />
      <FailureNotice query={product} title="商品列表加载失败" />
      <FailureNotice query={service} title="服务列表加载失败" />
    </>
  )
  return { materials, failures }
}
