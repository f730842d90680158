import { ChoiceField, Field, FormDialog, FormRow, Notice } from '@/console/kit'
import { showAlert } from '@/core/dialogs/dialog-bus'
import { useForm } from '@/core/form/use-form'
import { useAction } from '@/core/query/use-action'
import { createAgreement } from './agreement-requests'
import type { NewAgreement } from './agreement-types'
import { CATEGORIES, SCOPES } from './agreement-words'

const EMPTY: NewAgreement = { name: '', key: '', scope: 'all', category: 'agreement', content: '' }

const errorsOf = ({ name, key }: NewAgreement) =>
  name.trim() && key.trim() ? {} : { name: '请填写协议名称与唯一标识' }

export function CreateDialog({ onClose }: { onClose: () => void }) {
  const form = useForm(EMPTY, errorsOf)
  const create = useAction(createAgreement, {
    done: (_, { name, content }) => ({
      title: '已创建',
      text: `「${name}」已创建${content.trim() ? '，并生成 1.0 初始草稿' : ''}，可点击「编辑」完善并发布`,
    }),
    failed: { title: '创建失败', otherwise: '创建失败' },
    onDone: onClose,
  })
  const submitCreate = () =>
    form.submit(
      (values) => create.run({ ...values, name: values.name.trim(), key: values.key.trim() }),
      (error) => void showAlert('信息不完整', error),
    )
  return (
    <FormDialog
      title="新增协议 / 合同"
      size="medium"
      form={form}
      submit={{ label: '创建', busyLabel: '创建中…', busy: create.isBusy, onPress: submitCreate }}
      onClose={onClose}
    >
      <ChoiceField label="分类" choices={CATEGORIES} {...form.choice('category')} />
      {form.values.category === 'contract' && (
        <Notice>
          家属下单时签署的合同已在列表中，修改请发布其新版本。新建的合同仅供存档，不会随订单签署。
        </Notice>
      )}
      <FormRow>
        <Field label="显示名称" placeholder="例如：家政服务电子协议" {...form.text('name')} />
        <Field
          label="唯一标识（key，创建后不可重复）"
          placeholder="例如：housekeeping_service"
          autoCapitalize="none"
          {...form.text('key')}
        />
      </FormRow>
      <ChoiceField label="适用端" choices={SCOPES} {...form.choice('scope')} />
      <Field
        label="初始正文（选填，留空则创建后从「编辑」完善）"
        placeholder="请输入初始协议/合同正文…"
        multiline
        numberOfLines={8}
        {...form.text('content')}
      />
    </FormDialog>
  )
}
