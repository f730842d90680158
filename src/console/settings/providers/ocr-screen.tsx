import {
  Button,
  ChoiceField,
  ConsolePage,
  FactRow,
  Field,
  FieldRow,
  FormRow,
  Inline,
  Lane,
  Lanes,
  Line,
  Loaded,
  Notice,
  newerNotice,
  SaveBar,
  Section,
  StoredSecretField,
  SwitchRow,
} from '@/console/kit'
import { NationwideNote } from '@/console/shell'
import { useScreenQuery } from '@/core/query/use-screen-query'
import { useSafeRouter } from '@/core/router/safe-router'
import { OcrUsageCard } from './ocr-usage-card'
import { QuotaNoteCard, QuotaState, type SettingsQuery, useProviderForm } from './provider-parts'
import { ocrConfig, saveOcrConfig, testOcr } from './provider-requests'
import { failLabel, formatTime, ocrProbeText, ocrState } from './provider-texts'
import type { OcrServiceConfig } from './provider-types'

const MODEL = {
  key: 'llm',
  label: '大模型（当前）',
  note: '默认方案，识别走平台大模型（豆包），消耗大模型 token 额度',
  credentials: '当前服务商为大模型，以下凭证仅在切换为腾讯云 OCR 后生效',
  notice:
    '当前生效服务商：大模型（豆包 doubao）。识别消耗的是大模型服务商的 token 额度，与腾讯云 OCR 额度彼此独立。额度不足请前往当前大模型服务商控制台（火山引擎 / 豆包）充值或购买资源包，切勿误买腾讯云 OCR 资源包。',
}

const CLOUD = {
  key: 'tencent-ocr',
  label: '腾讯云 OCR',
  note: '精确证件识别，消耗腾讯云「文字识别 OCR」资源包额度',
  credentials: '当前服务商为腾讯云 OCR，以下凭证将生效',
  notice:
    '当前生效服务商：腾讯云 OCR。识别消耗的是腾讯云「文字识别 OCR」的资源包额度，与大模型额度彼此独立。请前往腾讯云控制台 → 文字识别 OCR → 资源包管理 → 购买，切勿误买大模型额度。',
}

const providerOf = (key?: string) => (key === CLOUD.key ? CLOUD : MODEL)

export function AdminOcrSettings() {
  const router = useSafeRouter()
  const query = useScreenQuery(ocrConfig)
  return (
    <ConsolePage title="识别服务配置" onBack={() => router.backOr('/admin/config')}>
      <Line tone="muted">
        {
          '证件自动识别支持「大模型」与「腾讯云 OCR」两种服务商，二者额度彼此独立。默认使用大模型（当前生效）；切换服务商后需在下方填写对应凭证。\n凭证变更立即生效。配置保存后不在页面与日志中回显明文。'
        }
      </Line>
      <NationwideNote byCities />
      <Loaded query={query}>{(saved) => <Settings saved={saved} query={query} />}</Loaded>
    </ConsolePage>
  )
}

const formOf = (saved: OcrServiceConfig) => ({
  version: saved.version,
  provider: providerOf(saved.provider).key,
  enabled: Boolean(saved.enabled),
  secretId: undefined as string | undefined,
  secretKey: undefined as string | undefined,
  region: saved.region || 'ap-guangzhou',
  quotaNotice: saved.quotaNotice ?? '',
})

const bodyOf = (values: ReturnType<typeof formOf>) => ({
  ...values,
  secretId: values.secretId?.trim(),
  secretKey: values.secretKey?.trim(),
  region: values.region.trim(),
  quotaNotice: values.quotaNotice.trim(),
})

function Settings({ saved, query }: { saved: OcrServiceConfig; query: SettingsQuery }) {
  const { form, buttons } = useProviderForm(formOf(saved), {
    id: 'ocr',
    query,
    save: (values) => saveOcrConfig(bodyOf(values)),
    saved: '识别服务配置已生效：关闭开关后识别接口将提示「服务待配置，请手动填写」。',
    probe: () => testOcr().then(ocrProbeText),
  })
  const provider = providerOf(form.values.provider)
  return (
    <>
      <Lanes>
        <Lane width={480}>
          <Section>
            <ChoiceField label="识别服务商" choices={[MODEL, CLOUD]} {...form.choice('provider')} />
            <Notice>{provider.notice}</Notice>
          </Section>
          <Section title="腾讯云凭证" note={`${provider.credentials}（加密存储 · 回显仅后4位）`}>
            <FormRow>
              <StoredSecretField
                label="SecretId"
                hides="mask"
                mask={saved.secretId ?? ''}
                testID="ocr-secret-id"
                {...form.choice('secretId')}
              />
              <StoredSecretField
                label="SecretKey"
                hides="mask"
                mask={saved.secretKey ?? ''}
                testID="ocr-secret-key"
                {...form.choice('secretKey')}
              />
            </FormRow>
            <Field
              label="Region"
              testID="ocr-region"
              placeholder="ap-guangzhou"
              autoCapitalize="none"
              {...form.text('region')}
            />
            <Notice tone="muted" icon="lock">
              已加密落库。留掩码不动=保留原凭证；输入新值=覆盖；清空=清除（识别将提示「服务待配置」）。
            </Notice>
          </Section>
          <Section>
            <SwitchRow
              label="启用识别服务"
              sub="关闭后，家属建档 / 护理端资质的自动识别接口统一返回「服务待配置，请手动填写」"
              {...form.choice('enabled')}
            />
          </Section>
        </Lane>
        <Lane width={480}>
          <Section>
            <FieldRow
              strong
              label="当前配额状态"
              sub="按当前服务商探测后回填；「测试连通性」可触发实时探测"
            >
              <Inline>
                <Button {...buttons.refresh} />
                <Button
                  {...buttons.test}
                  testID="ocr-reprobe"
                  label="重新探测"
                  busyLabel="探测中…"
                />
              </Inline>
            </FieldRow>
            <QuotaState state={ocrState(saved.quotaStatus)} rawError={saved.quotaRawError} />
            {saved.quotaStatus === 'exhausted' ? (
              <Notice tone="warning">充值后无需改配置，探测一次即恢复</Notice>
            ) : null}
            <Observed saved={saved} />
          </Section>
          <QuotaNoteCard
            placeholder="用于运营记录，如：已联系服务商提额，预计本周五生效"
            {...form.text('quotaNotice')}
          />
          <OcrUsageCard />
        </Lane>
      </Lanes>
      <SaveBar actions={[buttons.test, buttons.save]}>{newerNotice(form)}</SaveBar>
    </>
  )
}

function Observed({ saved }: { saved: OcrServiceConfig }) {
  const last = saved.lastRecognitionResult
  return (
    <>
      <Line strong>可观测信息（只读）</Line>
      <FactRow label="最近探测时间">{formatTime(saved.lastProbedAt)}</FactRow>
      <FactRow label="最近识别调用时间">{formatTime(saved.lastUsedAt)}</FactRow>
      <FactRow label="最近一次识别结果" tone={last ? (last.ok ? 'success' : 'warning') : undefined}>
        {last ? (last.ok ? '成功' : `失败（${failLabel(last.code)}）`) : '—'}
      </FactRow>
    </>
  )
}
