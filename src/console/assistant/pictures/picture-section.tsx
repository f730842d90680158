import { useState } from 'react'
import {
  Button,
  digitsOf,
  FormGroup,
  FormRow,
  Inline,
  Lane,
  Lanes,
  Line,
  Loaded,
  Notice,
  NumberRow,
  newerNotice,
  renewForm,
  Section,
  SelectField,
  SwitchRow,
} from '@/console/kit'
import { failureText } from '@/core/api/api'
import { useLeaveQuestion } from '@/core/form/unsaved-input'
import { useForm } from '@/core/form/use-form'
import { fmtDateTime } from '@/core/format/format'
import { safeArray } from '@/core/format/safe'
import { useAction } from '@/core/query/use-action'
import { useScreenQuery } from '@/core/query/use-screen-query'
import { imageConfig, saveImage, testImage } from './picture-requests'
import {
  endpointOf,
  type ImageForm,
  imageBody,
  imageForm,
  quotaLabel,
  sizesOf,
  testFacts,
  testStatusOf,
} from './picture-rules'
import type { AiImageGenConfig, AiImageTestResult } from './picture-types'
import { PoolCard } from './pool-card'

/** The second half of the AI settings: the image model, and the captcha backgrounds it makes. */
export function PictureSection() {
  const query = useScreenQuery(imageConfig)
  return (
    <FormGroup
      title="图像生成（验证码素材库）"
      note={
        '验证码底图素材库的生图链路独立配置，与上方文本 AI 配置隔离，杜绝把生图 Model ID 写进文本「模型名」框打坏客服链路。\nAPI Key 与 Base URL 复用文本 AI 配置（同源）：轮换文本 Key 时生图自动跟随，无需重复填写。'
      }
    >
      <Loaded query={query}>
        {(config) => (
          <Lanes>
            <Lane width={440}>
              <KeyCard config={config} />
              <ImageSettings config={config} query={query} />
            </Lane>
            <Lane width={440}>
              <PoolCard />
            </Lane>
          </Lanes>
        )}
      </Loaded>
    </FormGroup>
  )
}

function KeyCard({ config: { keySource, keyMasked, baseUrl } }: { config: AiImageGenConfig }) {
  return (
    <Section title="API Key（复用文本配置）" footnote={`生图端点：${endpointOf(baseUrl)}`}>
      {keySource === 'reuse_ai_config' ? (
        <Notice tone="muted" icon="key">
          已复用文本 AI 的 Key（尾号 {keyMasked?.slice(-4) || '未配置'}）
        </Notice>
      ) : (
        <Notice tone="warning" icon="triangle-exclamation">
          未配置文本 AI Key，请先在上方完成「AI 接入配置」的 Key 填写
        </Notice>
      )}
    </Section>
  )
}

type SettingsProps = { config: AiImageGenConfig; query: Parameters<typeof renewForm>[1] }

function ImageSettings({ config, query }: SettingsProps) {
  const form = useForm(imageForm(config))
  useLeaveQuestion(form.isChanged, '生图配置尚未保存')
  const { model, size, batchSize } = form.values
  const [result, setResult] = useState<AiImageTestResult>()
  const save = useAction((values: ImageForm) => saveImage(imageBody(values)), {
    done: { title: '已保存', text: '图像生成配置已生效，验证码素材库将按新模型生图。' },
    failed: '保存失败',
    onDone: (_, values) => renewForm(form, query, values),
  })
  // The test's reload brings the quota state, and leaves the edits alone.
  const test = useAction(testImage, {
    onDone: setResult,
    failed: (error) => setResult({ status: 'error', message: failureText(error) }),
  })
  return (
    <Section title="生图模型">
      <FormRow>
        <SelectField
          label="Model ID"
          choices={safeArray(config.models).map(({ id, label }) => ({ key: id, label }))}
          placeholder={model || '未选择'}
          value={model}
          onChange={(id) => form.set({ model: id, size: sizesOf(config, id)[0] })}
        />
        <SelectField
          label="尺寸"
          choices={sizesOf(config, model).map((key) => ({ key, label: key }))}
          placeholder={size}
          {...form.choice('size')}
        />
      </FormRow>
      <SwitchRow
        label="图片水印"
        sub="默认关闭（验证码素材不需要水印）"
        {...form.choice('watermark')}
      />
      <SwitchRow
        label="启用图像生成"
        sub="关闭后素材库批量生图暂停，验证码自动回退程序化底图"
        {...form.choice('enabled')}
      />
      <NumberRow
        label="单批张数（1~20）"
        inputMode="numeric"
        value={batchSize}
        onChangeText={(text) => form.set({ batchSize: digitsOf(text) })}
      />
      <Quota config={config} />
      {result ? <TestResult result={result} /> : null}
      {newerNotice(form)}
      <Inline>
        <Button
          label="测试连接（真实生成一张）"
          busyLabel="测试生图中…"
          busy={test.isBusy}
          onPress={test.run}
        />
        <Button
          kind="primary"
          label="保存生图配置"
          busyLabel="保存中…"
          busy={save.isBusy}
          disabled={!form.isTouched}
          onPress={() => form.submit(save.run)}
        />
      </Inline>
    </Section>
  )
}

function Quota({ config }: { config: AiImageGenConfig }) {
  const { quotaStatus, quotaNotice, quotaRawError, lastProbedAt } = config
  if (!quotaStatus) return null
  return (
    <>
      <Notice tone={quotaStatus === 'normal' ? 'success' : 'warning'}>
        生图额度状态：{quotaLabel(quotaStatus)}
      </Notice>
      {quotaNotice ? <Line quiet>{quotaNotice}</Line> : null}
      {quotaRawError ? (
        <Line quiet tone="warning">
          {quotaRawError}
        </Line>
      ) : null}
      {lastProbedAt ? <Line quiet>最近探测：{fmtDateTime(lastProbedAt)}</Line> : null}
    </>
  )
}

function TestResult({ result }: { result: AiImageTestResult }) {
  const { text, tone } = testStatusOf(result.status)
  return (
    <>
      <Notice tone={tone}>最近生图测试：{text}</Notice>
      {result.message ? <Line quiet>信息：{result.message}</Line> : null}
      <Line quiet>{testFacts(result)}</Line>
    </>
  )
}
