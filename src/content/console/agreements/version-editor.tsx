import { useRef } from 'react'
import { ChoiceField, Field, FormDialog, useEditedRow } from '@/console/kit'
import { showAlert } from '@/core/dialogs/dialog-bus'
import { useForm } from '@/core/form/use-form'
import { useAction } from '@/core/query/use-action'
import { addVersion, agreementVersions, changeVersion, publishVersion } from './agreement-requests'
import type { Agreement, AgreementVersion, VersionForm } from './agreement-types'

const CHANGES = [
  { key: 'minor', label: '次版本（v1.x）' },
  { key: 'major', label: '主版本（v2.0）' },
] as const

/** The agreement under edit. Without a version the text becomes a new one. */
export type Edited = { agreement: Agreement; versionId?: number }

const formOf = (version: AgreementVersion | null | undefined): VersionForm => ({
  content: version?.content ?? '',
  summary: version?.summary ?? '',
  changeType: version?.change_type === 'major' ? 'major' : 'minor',
  version: version?.version,
})

const errorsOf = ({ content }: VersionForm) => (content.trim() ? {} : { content: '请填写协议正文' })

/**
 * Open it once the lock is granted: the text is read then, for its last editor may have saved while
 * the list was on the screen.
 */
export function VersionEditor({ agreement, versionId, onClose }: Edited & { onClose: () => void }) {
  const version = useEditedRow(agreementVersions(agreement.id), versionId)
  const form = useForm(formOf(version.data), errorsOf)
  // A version that was made stays made when its publication fails: the next press goes on with it.
  const madeId = useRef(versionId)

  async function store({ values, publish }: { values: VersionForm; publish: boolean }) {
    if (madeId.current === undefined) madeId.current = await addVersion(agreement.id, values)
    else await changeVersion(agreement.id, madeId.current, values)
    form.markSaved(values)
    if (publish) await publishVersion(agreement.id, madeId.current, values.summary)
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
    // The dialog has no `submit`: Enter in the note must not publish to every user.
    <FormDialog
      drawer
      title={`编辑 · ${agreement.name}`}
      size="large"
      form={form}
      query={version}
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
