import { useState } from 'react'
import { inDialog } from '@/core/form/use-form'
import { useAction } from '@/core/query/use-action'
import { deleteReview, moveReview, moveReviews, replyToReview } from './review-requests'

type Afterwards = { onChanged: () => void; onDeleted: (id: number) => void }

export type Moderation = ReturnType<typeof useModeration>

/** What headquarters does to reviews, from the list and from the drawer alike. */
export function useModeration({ onChanged, onDeleted }: Afterwards) {
  const move = useAction(moveReview, {
    failed: { title: '操作失败', otherwise: '请稍后重试' },
    onDone: onChanged,
  })
  const batch = useAction(moveReviews, {
    done: ({ changed }, { ids }) => ({
      title: '操作完成',
      text: `已处理 ${changed ?? ids.length} 条评价`,
    }),
    failed: { title: '操作失败', otherwise: '请稍后重试' },
    onDone: onChanged,
  })
  const remove = useAction(deleteReview, {
    confirm: {
      title: '删除评价',
      text: '删除后不可恢复，确定删除该评价吗？',
      yes: '确认删除',
      danger: true,
    },
    done: { title: '删除成功', text: '该评价已删除，订单已恢复可评价状态' },
    failed: { title: '删除失败', otherwise: '请稍后重试' },
    onDone(_, id) {
      onDeleted(id)
      onChanged()
    },
  })

  // One draft for all reviews: it stays until a reply is stored.
  const [draft, setDraft] = useState('')
  const reply = useAction(replyToReview, {
    failed: { title: '回复失败', otherwise: '请稍后重试' },
    onDone: (_, { content }) => setDraft((typed) => (typed.trim() === content ? '' : typed)),
  })
  function sendReply(id: number) {
    const content = draft.trim()
    if (content) void reply.run({ id, content })
    else inDialog('请输入回复内容')
  }

  return {
    move,
    batch,
    remove,
    /** One of the three writes runs: the others wait. */
    isBusy: move.isBusy || batch.isBusy || remove.isBusy,
    reply: { draft, setDraft, send: sendReply, sendingTo: reply.input?.id },
  }
}
