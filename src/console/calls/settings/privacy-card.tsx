import { View } from 'react-native'
import {
  ChoiceField,
  digitsOf,
  Field,
  FormRow,
  Line,
  Notice,
  Section,
  StoredSecretField,
  SwitchRow,
  Toggle,
} from '@/console/kit'
import { showAlert } from '@/core/dialogs/dialog-bus'
import type { Form } from '@/core/form/use-form'
import type { PrivacyNumberConfig } from '../call-types'
import { canEnableLine, lineBanner, type PrivacyForm } from './call-forms'

const EXAMPLE_ENDPOINT = process.env.EXPO_PUBLIC_EXAMPLE_LINE_ENDPOINT || 'https://axb.example.com'

const PROVIDERS = [
  { key: 'mock', label: 'Mock 联调' },
  { key: 'huawei', label: '华为云 AXB' },
]

export function PrivacyCard({
  form,
  saved,
}: {
  form: Form<PrivacyForm>
  saved: PrivacyNumberConfig
}) {
  const { values } = form
  const banner = lineBanner(values.enabled, saved)
  const text = (name: 'app_endpoint' | 'cos_bucket' | 'cos_dir') =>
    ({ autoCapitalize: 'none', autoComplete: 'off', ...form.text(name) }) as const

  function switchLine(enabled: boolean) {
    if (!enabled || canEnableLine(values, saved)) return form.set({ enabled })
    void showAlert(
      '无法启用',
      'provider=huawei 时须先补齐 app_key / app_secret / app_endpoint，否则无法启用真实线路（敏感项为空时不允许为开）。',
    )
  }

  return (
    <Section
      title="隐私号线路配置（AXB 平台代呼）"
      beside={
        <View className="ml-auto">
          <Toggle label="隐私号服务" value={values.enabled} onChange={switchLine} />
        </View>
      }
    >
      <Line quiet>
        {
          '一键拨号走平台代呼隐私号：家属与护理员通话中只看到中间号 X，双方真实手机号互不可见，且仅加密存储于服务端、绝不下发对方端。 当前阶段仅提供 mock 联调骨架，禁止填入真实华为云凭证并发起真实外呼。'
        }
      </Line>
      <ChoiceField label="线路 provider" choices={PROVIDERS} {...form.choice('provider')} />
      <FormRow>
        <StoredSecretField
          label="app_key"
          hides="nothing"
          mask={saved.app_key ?? ''}
          {...form.choice('app_key')}
        />
        <StoredSecretField
          label="app_secret（加密存储 · 回显仅后4位）"
          mask={saved.app_secret ?? ''}
          {...form.choice('app_secret')}
        />
      </FormRow>
      <FormRow>
        <Field label="app_endpoint" placeholder={EXAMPLE_ENDPOINT} {...text('app_endpoint')} />
        <Field
          label="area_code"
          placeholder="023"
          inputMode="numeric"
          value={values.area_code}
          onChangeText={(typed) => form.set({ area_code: digitsOf(typed) })}
        />
      </FormRow>
      <FormRow>
        <Field label="录音存储 COS 桶" placeholder="未配置（录音落盘）" {...text('cos_bucket')} />
        <Field label="录音存储 COS 目录" placeholder="privacy-recording/" {...text('cos_dir')} />
      </FormRow>
      <SwitchRow
        label="通话录音（record_enabled）"
        sub="开启后，发起一键拨号前会向用户弹「本次通话将被录音」告知并取得确认。"
        {...form.choice('record_enabled')}
      />
      <Notice tone={banner.tone}>{banner.text}</Notice>
    </Section>
  )
}
