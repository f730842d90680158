import { type ReactNode, useState } from 'react'
import { View } from 'react-native'
import {
  Button,
  Chips,
  FailureNotice,
  FilterBar,
  Inline,
  Lane,
  Lanes,
  Line,
  Loaded,
  Loading,
  Section,
  StatTiles,
  toTheMinute,
} from '@/console/kit'
import { safeNumber } from '@/core/format/safe'
import type { AppRole } from '@/core/logins/saved-logins'
import { useScreenQuery } from '@/core/query/use-screen-query'
import { useLast } from '@/core/use-last'
import { aiStats, providerSwitches } from '../assistant-requests'
import type { AiUsageStats } from '../assistant-types'
import { providerLabel, SIDE_LABELS, sceneLabel } from '../labels'

const PERIODS = [1, 7, 30, 90].map((key) => ({ key, label: key === 1 ? '今日' : `${key}天` }))

const cost = (yuan: number) => `¥${safeNumber(yuan).toFixed(4)}`

export function StatsTab() {
  const [days, setDays] = useState(7)
  const [provider, setProvider] = useState('')
  const [side, setSide] = useState<AppRole | ''>('')
  const query = useScreenQuery(aiStats({ days, provider, scene: side }))
  const last = useLast(query.data)
  // The figures stay while the next are read, but not as those of a period that could not be.
  const stats = query.error ? query.data : last
  return (
    <>
      <FilterBar>
        <Chips label="周期" choices={PERIODS} value={days} onChange={setDays} />
        <Inline>
          <Button
            label={provider ? `供应商：${providerLabel(provider)}` : '全部供应商'}
            onPress={() => setProvider(provider ? '' : 'doubao')}
          />
          <Button
            label={side ? `场景：${SIDE_LABELS[side]}` : '全部场景'}
            onPress={() => setSide(side === 'family' ? 'caregiver' : 'family')}
          />
        </Inline>
      </FilterBar>
      <FailureNotice query={query} title="统计失败" />
      {stats ? (
        <View aria-busy={!query.data} className={`gap-4 ${query.data ? '' : 'opacity-50'}`}>
          <Usage {...stats} />
        </View>
      ) : query.error ? null : (
        <Loading />
      )}
      <ProviderLogs />
    </>
  )
}

function Usage(stats: AiUsageStats) {
  const outcomes = `成功 ${stats.successCalls} · 失败 ${stats.errorCalls} · 未命中 ${stats.fallbackCalls}`
  return (
    <>
      <StatTiles
        stats={[
          { label: '调用次数', value: stats.calls, note: outcomes },
          { label: '输入 Tokens', value: stats.inputTokens },
          { label: '输出 Tokens', value: stats.outputTokens },
          { label: '估算成本', value: cost(stats.estCost), note: '估算值' },
          {
            label: '平均耗时',
            value: `${stats.avgLatencyMs}ms`,
            note: `P95 ${stats.p95LatencyMs}ms`,
          },
        ]}
      />
      <Line quiet>{stats.note}</Line>
      <Lanes>
        <Split title="按供应商" empty="暂无调用记录">
          {stats.byProvider?.map(({ provider, calls, tokensIn, tokensOut, estCost }) => (
            <Share
              key={provider}
              name={providerLabel(provider)}
              count={calls}
              note={`tokens ${tokensIn}+${tokensOut} · ${cost(estCost)}`}
            />
          ))}
        </Split>
        <Split title="按场景" empty="暂无">
          {stats.byScene?.map(({ scene, calls, successCalls, fallbackCalls, errorCalls }) => (
            <Share
              key={scene}
              name={sceneLabel(scene)}
              count={calls}
              note={`成功 ${successCalls} · 未命中 ${fallbackCalls} · 失败 ${errorCalls}`}
            />
          ))}
        </Split>
        <Split title="高频未命中问题" empty="暂无">
          {stats.topUnanswered?.map(({ question, count }) => (
            <Share key={question} name={question} count={count} />
          ))}
        </Split>
      </Lanes>
    </>
  )
}

function Split(props: { title: string; empty: string; children?: ReactNode[] }) {
  return (
    <Lane width={280}>
      <Section title={props.title}>
        {props.children?.length ? props.children : <Line tone="muted">{props.empty}</Line>}
      </Section>
    </Lane>
  )
}

function Share({ name, count, note }: { name: string; count: number; note?: string }) {
  return (
    <View>
      <Inline apart>
        <Line lines={1}>{name}</Line>
        <View>
          <Line strong>{count} 次</Line>
        </View>
      </Inline>
      {note ? <Line quiet>{note}</Line> : null}
    </View>
  )
}

function ProviderLogs() {
  const query = useScreenQuery(providerSwitches)
  return (
    <Section title="供应商切换留痕">
      <Loaded query={query}>
        {(switches) =>
          switches.length === 0 ? (
            <Line tone="muted">暂无切换记录（在「AI 接入配置」修改 Provider 后自动留痕）</Line>
          ) : (
            switches.map(({ id, fromProvider, toProvider, operator, reason, createdAt }) => (
              <Inline key={id} apart>
                <Inline>
                  <Line strong>
                    {providerLabel(fromProvider)} → {providerLabel(toProvider)}
                  </Line>
                  <Line tone="muted">
                    {operator || '—'} · {reason}
                  </Line>
                </Inline>
                <Line quiet>{toTheMinute(createdAt)}</Line>
              </Inline>
            ))
          )
        }
      </Loaded>
    </Section>
  )
}
