import { useState } from 'react'
import { Chips, FactRow, Figures, Inline, Line, Loaded, Section } from '@/console/kit'
import { safeArray } from '@/core/format/safe'
import { useScreenQuery } from '@/core/query/use-screen-query'
import { ocrUsage } from './provider-requests'
import { failLabel } from './provider-texts'
import type { OcrUsageReport } from './provider-types'

const WINDOWS = [7, 30].map((key) => ({ key, label: `近 ${key} 日` }))

export function OcrUsageCard() {
  const [days, setDays] = useState(7)
  const query = useScreenQuery(ocrUsage(days))
  return (
    <Section title="用量与对账" note="识别调用次数，用于与服务商 / 腾讯云账单对账">
      <Chips
        label="范围"
        choices={WINDOWS}
        value={days}
        onChange={(chosen) => (chosen === days ? query.refetch() : setDays(chosen))}
      />
      <Loaded query={query}>{(usage) => <Usage usage={usage} days={days} />}</Loaded>
    </Section>
  )
}

function Usage({ usage, days }: { usage: OcrUsageReport; days: number }) {
  if (!usage.totals) return <Line tone="muted">暂无数据</Line>
  const { total, successRate, avgLatencyMs } = usage.totals
  const failCodes = safeArray(usage.failCodes)
  const daily = safeArray(usage.daily)
  const rate = typeof successRate === 'number' ? `${(successRate * 100).toFixed(1)}%` : '—'
  return (
    <>
      <Figures
        figures={[
          { label: '总调用', value: total ?? 0 },
          { label: '成功率', value: rate },
          { label: '平均耗时', value: `${avgLatencyMs ?? 0}ms` },
        ]}
      />
      <Line strong>失败码 Top</Line>
      {failCodes.length === 0 ? <Line tone="muted">近 {days} 日暂无失败调用</Line> : null}
      {failCodes.slice(0, 8).map(({ code, count }, at) => (
        <Inline key={code} apart>
          <Inline>
            <Line tone="muted">{at + 1}</Line>
            <Line>{failLabel(code)}</Line>
            <Line quiet>{code}</Line>
          </Inline>
          <Line strong tone="warning">
            {count}
          </Line>
        </Inline>
      ))}
      {daily.length > 0 ? <Line strong>按服务商与日分布</Line> : null}
      {daily.slice(0, 14).map(({ day, provider, ...calls }) => (
        <FactRow key={day + provider} label={`${day} · ${provider}`}>
          {`${calls.total} 次（成 ${calls.success} / 败 ${calls.fail}）`}
        </FactRow>
      ))}
    </>
  )
}
