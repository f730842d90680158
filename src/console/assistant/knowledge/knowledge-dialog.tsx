import { Field, FormDialog } from '@/console/kit'
import { inDialog, useForm } from '@/core/form/use-form'
import { useAction } from '@/core/query/use-action'
import { changeKnowledge } from '../assistant-requests'
import type { KnowledgeEntry } from '../assistant-types'

export function KnowledgeDialog({
  entry,
  onClose,
}: {
  entry: KnowledgeEntry
  onClose: () => void
}) {
  const form = useForm(
    {
      title: entry.title ?? '',
      subtitle: entry.subtitle ?? '',
      keywords: entry.keywords ?? '',
      content: entry.content ?? '',
    },
    ({ title }) => (title.trim() ? {} : { title: '标题不能为空' }),
  )
  const save = useAction(
    ({ title, subtitle, keywords, content }: typeof form.values) =>
      changeKnowledge(entry.id, {
        title: title.trim(),
        subtitle: subtitle.trim(),
        keywords: keywords.trim(),
        content,
      }),
    { failed: '保存失败', onDone: onClose },
  )
  return (
    <FormDialog
      title="编辑知识条目"
      size="medium"
      form={form}
      onClose={onClose}
      submit={{
        label: '保存',
        busyLabel: '保存中…',
        busy: save.isBusy,
        onPress: () => form.submit(save.run, inDialog),
      }}
    >
      <Field label="标题" required placeholder="标题" {...form.text('title')} />
      <Field label="副标题" placeholder="副标题 / 卖点" {...form.text('subtitle')} />
      <Field
        label="检索关键词（逗号分隔）"
        placeholder="如：助浴,上门洗浴"
        {...form.text('keywords')}
      />
      <Field
        label="内容（答案依据）"
        placeholder="正文 / 客服答案依据"
        multiline
        numberOfLines={8}
        {...form.text('content')}
      />
    </FormDialog>
  )
}
