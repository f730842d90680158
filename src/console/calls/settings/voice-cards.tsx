import { useState } from 'react'
import {
  Button,
  digitsOf,
  Field,
  FormRow,
  Inline,
  Input,
  Labelled,
  Line,
  Notice,
  Section,
  StoredSecretField,
  SwitchRow,
} from '@/console/kit'
import { failureText } from '@/core/api/api'
import { showAlert } from '@/core/dialogs/dialog-bus'
import type { Form } from '@/core/form/use-form'
import { useAction } from '@/core/query/use-action'
import { copyToClipboard } from '@/device/clipboard'
import { testCredential } from '../call-requests'
import type { RecordingProbeResult, VoiceCallConfig } from '../call-types'
import { callbackAddress, canEnableVoice, probeStatusOf, type VoiceForm } from './call-forms'

const EXAMPLE_APP_ID = process.env.EXPO_PUBLIC_EXAMPLE_TRTC_APP_ID || '1400000000'

type Props = { form: Form<VoiceForm>; saved: VoiceCallConfig }

const digits = (
  form: Props['form'],
  name: 'sdkAppId' | 'appId' | 'roomExpireSec' | 'devMockRoomId',
) => ({
  inputMode: 'numeric' as const,
  autoComplete: 'off' as const,
  value: form.values[name],
  onChangeText: (text: string) => form.set({ [name]: digitsOf(text) }),
})

export function CredentialsCard({ form, saved }: Props) {
  return (
    <Section title="腾讯云凭证">
      <Field
        label="SDKAppID"
        placeholder={`例如 ${EXAMPLE_APP_ID}`}
        {...digits(form, 'sdkAppId')}
      />
      <StoredSecretField
        label="SDKSecretKey（加密存储 · 回显仅后4位）"
        mask={saved.secretKey ?? ''}
        {...form.choice('secretKey')}
      />
      {(form.values.secretKey ?? saved.secretKey) ? (
        <Notice tone="muted" icon="lock">
          已加密落库；重置请输入新密钥（留掩码不动=保留原密钥）。SecretKey 仅后端持有，前端只下发
          UserSig。
        </Notice>
      ) : null}
    </Section>
  )
}

export function SwitchesCard({ form, saved }: Props) {
  function switchService(enabled: boolean) {
    if (!enabled || canEnableVoice(form.values, saved)) return form.set({ enabled })
    void showAlert(
      '无法启用',
      '请先填写 SDKAppID 与 SDKSecretKey（未填或停用时，客户端通话按钮显示「服务待配置」）',
    )
  }
  return (
    <Section>
      <SwitchRow
        label="服务状态"
        sub="SDKAppID 与 SecretKey 非空才可启用"
        value={form.values.enabled}
        onChange={switchService}
      />
      <SwitchRow
        label="通话录音开关（云端混流录制总闸）"
        sub="开 → 接通即自动混流录制（合成 1 个文件，开关开启时通话界面显示「本次通话将被录音」）；关 → 绝不发起录制、recording_url 恒 null"
        {...form.choice('recordingEnabled')}
      />
    </Section>
  )
}

export function RecordingCard({ form, saved }: Props) {
  const address = callbackAddress(saved)
  async function copy() {
    if (!(await copyToClipboard(address))) return showAlert('复制失败', '请手动复制回调 URL')
    return showAlert(
      '已复制',
      '请粘贴到 TRTC 控制台「云端录制 → 回调配置」的回调 URL（token 用于回调鉴权，防伪造写入）',
    )
  }
  return (
    <Section
      title="云端录制通道（录音落盘必需）"
      note="录制走腾讯云 REST API（CreateCloudRecording Mix），鉴权使用腾讯云账号 API 密钥（CAM），与上方 TRTC SDKAppID/SecretKey 是两套凭证。 云端录制为增值服务：约 ¥0.01/分钟 + COS 存储费，与套餐免费通话时长分开计费，须先在 TRTC 控制台开通并绑定 COS 桶。"
    >
      <StoredSecretField
        label="API 密钥 SecretId（加密存储 · 回显后4位）"
        placeholder="未配置（访问管理 CAM → API 密钥管理）"
        mask={saved.apiSecretId ?? ''}
        {...form.choice('apiSecretId')}
      />
      <StoredSecretField
        label="API 密钥 SecretKey（加密存储 · 回显后4位）"
        mask={saved.apiSecretKey ?? ''}
        {...form.choice('apiSecretKey')}
      />
      <Labelled label="录制 COS 桶（与 TRTC 控制台绑定的桶一致）">
        <FormRow>
          <Input label="桶名" placeholder="桶名" autoCapitalize="none" {...form.text('bucket')} />
          <Input
            label="地域"
            placeholder="地域如 ap-chongqing"
            autoCapitalize="none"
            {...form.text('region')}
          />
          <Input label="APPID" placeholder="APPID" {...digits(form, 'appId')} />
        </FormRow>
      </Labelled>
      <Labelled label="录制完成回调 URL（复制到 TRTC 控制台「回调配置」）">
        <Inline apart>
          <Line quiet lines={2}>
            {address}
          </Line>
          <Button kind="text" icon="copy" label="复制" onPress={copy} />
        </Inline>
      </Labelled>
      <CredentialTest />
    </Section>
  )
}

function CredentialTest() {
  const [result, setResult] = useState<RecordingProbeResult>()
  const test = useAction(testCredential, {
    onDone: setResult,
    failed: (error) => setResult({ status: 'error', message: failureText(error) }),
    reload: false,
  })
  const { text, tone } = probeStatusOf(result?.status)
  return (
    <>
      <Inline apart>
        <Line quiet>
          用「当前已保存」的接口密钥与桶配置调一次腾讯云 COS，3
          秒内告知凭证是否可用（把刚改的凭证先保存再点测试）。
        </Line>
        <Button label="测试录制配置" busyLabel="测试中…" busy={test.isBusy} onPress={test.run} />
      </Inline>
      {result && !test.isBusy ? (
        <Notice tone={tone}>
          <Line strong tone={tone}>
            {text}
          </Line>
          {result.message ? `\n${result.message}` : ''}
        </Notice>
      ) : null}
    </>
  )
}

export function AdvancedCard({ form }: Pick<Props, 'form'>) {
  return (
    <Section title="高级参数">
      <FormRow>
        <Field label="UserSig 有效期（秒）" {...digits(form, 'roomExpireSec')} />
        <Field label="dev 联调房间号（0=关闭）" {...digits(form, 'devMockRoomId')} />
      </FormRow>
    </Section>
  )
}
