import {
  Dialog,
  EmptyState,
  Line,
  Loaded,
  RejectDialog,
  Timeline,
  toTheSecond,
} from '@/console/kit'
import { useAction } from '@/core/query/use-action'
import { useScreenQuery } from '@/core/query/use-screen-query'
import { reviewLogs, reviewProduct } from '../mall-requests'
import type { AdminMallProduct, MallProductReviewLog } from '../mall-types'

type Props = { product: AdminMallProduct; onClose: () => void }

export function RejectProduct({ product, onClose }: Props) {
  const reject = useAction((reason: string) => reviewProduct(product, { approve: false, reason }), {
    done: { title: '审核完成', text: '已驳回该商品上架申请' },
    failed: '操作失败',
    onDone: onClose,
  })
  return (
    <RejectDialog
      title="驳回商品上架"
      question={`驳回「${product.name}」，请写明缺失的资质项与需补充的材料，理由将展示给提交方并留痕`}
      placeholder="如：缺少食品生产许可证(SC)，请补充上传；食品经营许可证附件第2张模糊，请重新上传"
      busy={reject.isBusy}
      onReject={reject.run}
      onClose={onClose}
    />
  )
}

function stepOf(action: string) {
  if (action === 'approve') return ['审核通过', 'success'] as const
  return action === 'reject'
    ? (['审核驳回', 'danger'] as const)
    : (['提交审核', 'warning'] as const)
}

function entryOf({ id, action, actor, reason, created_at }: MallProductReviewLog) {
  const [step, dot] = stepOf(action)
  const text = toTheSecond(created_at)
  return { id, dot, reason, text, title: `${step} ｜ 操作人：${actor}` }
}

export function ReviewLogDialog({ product, onClose }: Props) {
  const logs = useScreenQuery(reviewLogs(product.id))
  return (
    <Dialog title="审核记录" actions={[{ label: '关闭', onPress: onClose }]} onClose={onClose}>
      <Line tone="muted">「{product.name}」全流程留痕</Line>
      <Loaded query={logs}>
        {(steps) =>
          steps.length > 0 ? (
            <Timeline entries={steps.map(entryOf)} />
          ) : (
            <EmptyState title="暂无记录" />
          )
        }
      </Loaded>
    </Dialog>
  )
}
