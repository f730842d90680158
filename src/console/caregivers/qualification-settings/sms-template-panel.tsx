import { Field, Loaded, PanelShell, savedTexts } from '@/console/kit'
import { useForm } from '@/core/form/use-form'
import { useAction } from '@/core/query/use-action'
import { useScreenQuery } from '@/core/query/use-screen-query'
import { saveSmsTemplates, smsTemplates } from './settings-requests'

const FIELDS = [
  ['login', '登录验证码模板'],
  ['reviewPass', '审核通过模板'],
  ['reviewReject', '审核驳回模板'],
] as const

export function SmsTemplatePanel({ isHq }: { isHq: boolean }) {
  const query = useScreenQuery(smsTemplates)
  // Fields that it does not show go back as they came.
  const form = useForm({ login: '', reviewPass: '', reviewReject: '', ...query.data })
  const save = useAction(saveSmsTemplates, {
    ...savedTexts('短信模板已更新'),
    onDone: (_, sent) => form.markSaved(sent),
  })
  return (
    <PanelShell
      icon="message"
      title="审核问题反馈模板"
      desc="支持占位符 {code}（验证码）、{reason}（驳回原因）；真实短信发送于上线阶段接入"
      form={form}
      editable={isHq}
      saving={save.isBusy}
      onSave={query.data && (() => form.submit(save.run))}
    >
      <Loaded query={query}>
        {() =>
          FIELDS.map(([name, label]) => (
            <Field key={name} multiline label={label} editable={isHq} {...form.text(name)} />
          ))
        }
      </Loaded>
    </PanelShell>
  )
}
