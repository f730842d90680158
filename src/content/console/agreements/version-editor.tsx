import { useRef } from 'react'
import { ChoiceField, Field, FormDialog } from '@/console/kit'
import { showAlert } from '@/core/dialogs/dialog-bus'
import { useForm } from '@/core/form/use-form'
import { useAction } from '@/core/query/use-action'
import { addVersion, changeVersion, publishVersion } from './agreement-requests'
import type { Agreement, AgreementVersion, VersionForm } from './agreement-types'

const CHANGES = [
  { key: 'minor', label: '次版本（v1.x）' },
  { key: 'major', label: '主版本（v2.0）' },
] as const

/** The agreement under edit. Without a version the text becomes a new one. */
export type Edited = { agreement: Agreement; version?: AgreementVersion }

const formOf = (version?: AgreementVersion): VersionForm => ({
  content: version?.content ?? '',
  summary: version?.summary ?? '',
  changeType: version?.change_type === 'major' ? 'major' : 'minor',
})

const errorsOf = ({ content }: VersionForm) => (content.trim() ? {} : { content: '请填写协议正文' })

export function VersionEditor({ agreement, version, onClose }: Edited & { onClose: () => void }) {
  const form = useForm(formOf(version), errorsOf)
  // A version that was made stays made when its publication fails: the next press goes on with it.
  const versionId = useRef(version?.id)

  async function store({ values, publish }: { values: VersionForm; publish: boolean }) {
    if (versionId.current === undefined) versionId.current = await addVersion(agreement.id, values)
    else await changeVersion(agreement.id, versionId.current, values)
    if (publish) await publishVersion(agreement.id, versionId.current, values.summary)
  }

  const save = useAction(store, {
    done: (_, { publish }) =>
      publish
        ? { title: '已发布', text: '协议已发布并全层级同步生效' }
        : { title: '已保存', text: '草稿已保存' },
    failed: { title: '保存失败', otherwise: '保存失败' },
    onDone: onClose,
  })
  const saveDraft = (publish: boolean) => () =>
    form.submit(
      (values) => save.run({ values, publish }),
      (error) => void showAlert('内容不能为空', error),
    )

  return (
    // Without a `submit`: Enter in the note must not publish to every user.
    <FormDialog
      drawer
      title={`编辑 · ${agreement.name}`}
      size="large"
      form={form}
      actions={[
        { label: '保存草稿', busyLabel: '保存中…', busy: save.isBusy, onPress: saveDraft(false) },
        { label: '保存并发布', kind: 'primary', disabled: save.isBusy, onPress: saveDraft(true) },
      ]}
      onClose={onClose}
    >
      <ChoiceField label="变更类型" choices={CHANGES} {...form.choice('changeType')} />
      <Field
        label="协议正文（输出版本说明用于 APP 端更新提示）"
        placeholder="请输入协议全文…"
        multiline
        numberOfLines={19}
        {...form.text('content')}
      />
      <Field label="版本说明" placeholder="版本说明（变更核心内容）" {...form.text('summary')} />
    </FormDialog>
  )
}
