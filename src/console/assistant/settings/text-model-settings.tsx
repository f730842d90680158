import { useState } from 'react'
import {
  ChoiceField,
  dotted,
  Field,
  FormRow,
  Lane,
  Lanes,
  Notice,
  NumberField,
  newerNotice,
  renewForm,
  SaveBar,
  Section,
  SelectField,
  StoredSecretField,
  SwitchRow,
} from '@/console/kit'
import { failureText } from '@/core/api/api'
import { useLeaveQuestion } from '@/core/form/unsaved-input'
import { useForm } from '@/core/form/use-form'
import { entryIn } from '@/core/format/safe'
import { useAction } from '@/core/query/use-action'
import { saveAiConfig, testAiConfig } from '../assistant-requests'
import type { AiAssistantConfig, AiConfigTestResult } from '../assistant-types'
import { type AiConfigValues, configBody, formOfConfig, RETENTION_OPTIONS } from './ai-config-form'

const AI_TEST_STATUS = {
  valid: { text: '连接成功', tone: 'success' },
  auth_failed: { text: '鉴权失败（Key 无效或被拒）', tone: 'danger' },
  not_configured: { text: '未配置 Key', tone: 'muted' },
  quota_exhausted: { text: '额度耗尽', tone: 'warning' },
  error: { text: '调用异常', tone: 'warning' },
} as const

type Props = {
  config: AiAssistantConfig
  query: Parameters<typeof renewForm>[1]
}

export function TextModelSettings({ config, query }: Props) {
  const form = useForm(formOfConfig(config))
  useLeaveQuestion(form.isChanged, 'AI 接入配置尚未保存')
  const mask = config.keyMasked ?? ''
  const providers = Array.isArray(config.providers) ? config.providers : []
  const [result, setResult] = useState<AiConfigTestResult>()

  const save = useAction((values: AiConfigValues) => saveAiConfig(configBody(values)), {
    done: { title: '已保存', text: 'AI 接入配置已生效，智能客服将按新配置回答。' },
    failed: '保存失败',
    onDone: (_, values) => void renewForm(form, query, values),
  })
  const test = useAction(testAiConfig, {
    reload: false,
    onDone: (answer) => setResult(answer),
    failed: (error) => setResult({ message: failureText(error, '请重试') }),
  })

  return (
    <>
      <Lanes>
        <Lane width={460}>
          <Section title="供应商接入">
            <FormRow>
              <SelectField
                label="Provider"
                placeholder="未选择"
                choices={providers.map(({ id, label, defaultModel }) => ({
                  key: id,
                  label,
                  note: `默认模型：${defaultModel}`,
                }))}
                value={form.values.provider}
                onChange={(provider) =>
                  form.set({
                    provider,
                    model: providers.find(({ id }) => id === provider)?.defaultModel ?? '',
                  })
                }
              />
              <Field
                label="模型名"
                placeholder="如 doubao-seed-2-0-pro-260215"
                {...form.text('model')}
              />
            </FormRow>
            <Field
              label="Base URL（可选，留空走托管默认）"
              placeholder="留空走平台托管地址"
              autoCapitalize="none"
              autoCorrect={false}
              autoComplete="off"
              {...form.text('baseUrl')}
            />
          </Section>
          <Section title="API Key">
            <StoredSecretField
              label="凭证（加密存储 · 回显仅后 4 位）"
              placeholder="未配置"
              mask={mask}
              {...form.choice('apiKey')}
            />
            {(form.values.apiKey ?? mask) ? (
              <Notice tone="muted" icon="lock">
                已加密落库。留掩码不动=保留原 Key；输入新值=覆盖；清空=未配置（客服接口返回
                AI_NOT_CONFIGURED）。
              </Notice>
            ) : null}
          </Section>
        </Lane>
        <Lane width={460}>
          <Section>
            <SwitchRow
              label="启用 AI 客服"
              sub="关闭后 /api/v1/ai/chat 返回 AI_DISABLED（明确错误码）"
              {...form.choice('enabled')}
            />
          </Section>
          <Section>
            <ChoiceField
              label="会话保留时长"
              hint="到期自动清理用户咨询记录，保存后 3 秒内对 APP 生效（无需发版）"
              choices={RETENTION_OPTIONS}
              {...form.choice('retentionDays')}
            />
          </Section>
          <Section title="生成参数">
            <FormRow columns={2}>
              <NumberField label="Temperature" {...form.text('temperature')} />
              <NumberField label="Max Tokens" {...form.text('maxTokens')} />
              <NumberField label="Top K" {...form.text('topK')} />
              <NumberField label="超时(ms)" {...form.text('timeoutMs')} />
            </FormRow>
          </Section>
        </Lane>
      </Lanes>
      {result ? <TestResult {...result} /> : null}
      <SaveBar
        actions={[
          { label: '测试连接', busyLabel: '测试中…', busy: test.isBusy, onPress: test.run },
          {
            label: '保存配置',
            busyLabel: '保存中…',
            kind: 'primary',
            busy: save.isBusy,
            disabled: !form.isTouched,
            onPress: () => form.submit(save.run),
          },
        ]}
      >
        {newerNotice(form)}
      </SaveBar>
    </>
  )
}

function TestResult({ status, message, provider, model, latencyMs }: AiConfigTestResult) {
  const look = entryIn(AI_TEST_STATUS, status || 'error')
  if (!look) return null
  const facts = [
    provider && `Provider：${provider}`,
    model && `模型：${model}`,
    `耗时：${latencyMs ?? 0} ms`,
  ]
  const lines = [`最近测试：${look.text}`, message && `信息：${message}`, dotted(...facts)]
  return <Notice tone={look.tone}>{lines.filter(Boolean).join('\n')}</Notice>
}
