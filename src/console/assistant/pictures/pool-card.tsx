import { useState } from 'react'
import { Image, View } from 'react-native'
import { Button, digitsOf, Grid, Inline, Input, Line, Loaded, Notice, Section } from '@/console/kit'
import { fmtDateTime } from '@/core/format/format'
import { safeArray } from '@/core/format/safe'
import { useAction } from '@/core/query/use-action'
import { useScreenQuery } from '@/core/query/use-screen-query'
import { Icon } from '@/core/ui/icon/icon'
import { Tag } from '@/core/ui/status-pill'
import { captchaPool, triggerGenerate } from './picture-requests'
import { countOf, failuresText } from './picture-rules'
import type { CaptchaAssetPool } from './picture-types'

export function PoolCard() {
  const query = useScreenQuery(captchaPool)
  return (
    <Section title="验证码素材池">
      <Loaded query={query}>{(pool) => <Pool pool={pool} />}</Loaded>
    </Section>
  )
}

function Pool({ pool }: { pool: CaptchaAssetPool }) {
  const { total, latestGeneratedAt, batch } = pool
  const scenes = safeArray(pool.scenes)
  const assets = safeArray(pool.assets)
  const failures = safeArray(batch?.result?.failures)
  const [count, setCount] = useState('4')
  const start = useAction(triggerGenerate, {
    done: ({ started, reason }) =>
      started === true
        ? undefined
        : { title: '未启动', text: reason || '已有任务进行中，请稍候', toast: false },
    failed: '生成失败',
  })
  const progress = `生成中 ${batch?.result?.produced ?? 0}/${batch?.planned || '?'}`
  return (
    <>
      <Line>
        总数 {total ?? 0} 张 · 场景 {scenes.length} 类
        {latestGeneratedAt ? ` · 最近生成 ${fmtDateTime(latestGeneratedAt)}` : ''}
      </Line>
      {scenes.length > 0 ? (
        <Inline>
          {scenes.map((one) => (
            <Tag key={one.scene} text={`${one.scene} ×${one.count}`} tone="neutral" />
          ))}
        </Inline>
      ) : null}
      <Inline>
        <View className="w-20">
          <Input
            label="生成张数"
            inputMode="numeric"
            value={count}
            onChangeText={(text) => setCount(digitsOf(text))}
          />
        </View>
        <Button
          label={`立即批量生成 ${countOf(count)} 张`}
          busy={start.isBusy || batch?.running}
          busyLabel={batch?.running ? progress : '启动中…'}
          onPress={() => start.run(countOf(count))}
        />
      </Inline>
      {batch?.running ? (
        <Notice tone="warning">
          批量生图在后台异步执行（每张约 3~15 秒），完成后自动刷新，请勿关闭页面。
        </Notice>
      ) : null}
      {failures.length > 0 ? <Notice tone="warning">{failuresText(failures)}</Notice> : null}
      {assets.length > 0 ? (
        <Grid least={96} most={3}>
          {assets.map(({ key, thumb, scene, sha256 }) => (
            <View key={key} className="gap-0.5">
              <View className="aspect-[1.875] items-center justify-center overflow-hidden rounded-md bg-muted-soft">
                {thumb ? (
                  <Image source={{ uri: thumb }} alt={scene} className="h-full w-full" />
                ) : (
                  <Icon name="image" tone="muted" size={18} />
                )}
              </View>
              <Line>{scene}</Line>
              <Line quiet>{sha256?.slice(0, 12)}</Line>
            </View>
          ))}
        </Grid>
      ) : (
        <Line tone="muted">暂无素材，点击上方按钮由已配置模型生成；验证码当前回退程序化底图。</Line>
      )}
    </>
  )
}
