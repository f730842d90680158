import {
  ChoiceField,
  Field,
  FormDialog,
  FormRow,
  Input,
  Labelled,
  Toggle,
  useEditedRow,
} from '@/console/kit'
import { inDialog, useForm } from '@/core/form/use-form'
import { useAction } from '@/core/query/use-action'
import { announcementList, saveAnnouncement } from './announcement-requests'
import {
  type AnnouncementForm,
  bodyOf,
  formOf,
  LINK_TYPES,
  MOST_CHARACTERS,
  ROLES,
  validate,
} from './announcement-rules'

const LINK_EXAMPLES = {
  page: '内部页面路径，如 /activity 或 /detail/123',
  url: 'https://example.com',
}

type Props = { id?: number; onClose: () => void }

export function AnnouncementDialog({ id, onClose }: Props) {
  const entry = useEditedRow(announcementList, id)
  const form = useForm(formOf(entry.data), validate)
  const { linkType, enabled } = form.values
  const save = useAction(
    (values: AnnouncementForm) => saveAnnouncement(id, bodyOf(values), values.version),
    {
      done: id
        ? { title: '已保存', text: '公告已更新，两端首页公告栏 ≤3 秒内生效' }
        : { title: '已创建', text: '公告已发布，两端首页公告栏 ≤3 秒内生效' },
      failed: { title: '保存失败', otherwise: '保存失败' },
      onDone: onClose,
    },
  )
  return (
    <FormDialog
      title={id ? '编辑公告' : '新建公告'}
      size="medium"
      form={form}
      query={entry}
      submit={{
        label: '保存',
        busyLabel: '保存中…',
        busy: save.isBusy,
        onPress: () => form.submit(save.run, inDialog),
      }}
      onClose={onClose}
    >
      <Field
        label="公告文本（必填，≤100 字）"
        placeholder="例如：国庆期间服务照常，如需帮助请联系客服"
        multiline
        counter
        maxLength={MOST_CHARACTERS}
        {...form.text('text')}
      />
      <ChoiceField label="生效端" choices={ROLES} {...form.choice('role')} />
      <ChoiceField
        label="跳转链接（可选）"
        choices={LINK_TYPES}
        value={linkType}
        onChange={(to) => form.set({ linkType: to, ...(to === 'none' && { linkValue: '' }) })}
      />
      {linkType !== 'none' && (
        <Input
          label="链接地址"
          placeholder={LINK_EXAMPLES[linkType]}
          autoCapitalize="none"
          autoCorrect={false}
          {...form.text('linkValue')}
        />
      )}
      <Labelled label="有效期（可选，留空 = 长期有效）">
        {/* Typed, not picked: a day may have a time behind it. */}
        <FormRow>
          <Input label="有效期开始" placeholder="开始 YYYY-MM-DD" {...form.text('startAt')} />
          <Input label="有效期结束" placeholder="结束 YYYY-MM-DD" {...form.text('endAt')} />
        </FormRow>
      </Labelled>
      <Toggle
        label="保存后立即生效"
        text={enabled ? '保存后立即生效' : '保存后保持停用（暂不展示）'}
        {...form.choice('enabled')}
      />
    </FormDialog>
  )
}
