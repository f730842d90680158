import { useQuery } from '@tanstack/react-query'
import { useId } from 'react'
import {
  ConsolePage,
  EmptyState,
  FailureNotice,
  Grid,
  Loading,
  Notice,
  retryOf,
  Section,
  StatTiles,
} from '@/console/kit'
import { useInspect } from '@/console/shell'
import { fmtYuan } from '@/core/format/format'
import { useScreenQuery } from '@/core/query/use-screen-query'
import { ChartCard } from '../chart-card'
import { asNum, asPct } from '../figures'
import { GroupTitle } from '../group-title'
import {
  type CockpitSummary,
  cockpitNotices,
  cockpitSummary,
  inspectedRegion,
} from './cockpit-requests'
import { certBars, cityBars, hasNoData, statusBars, trendBars } from './cockpit-rules'
import { NoticesCard, TodoCards } from './todo-cards'

export function AdminDashboardScreen() {
  const { isInspect, inspect } = useInspect()
  const query = useScreenQuery(cockpitSummary(useId()))
  const notices = useScreenQuery(cockpitNotices)
  const { summary, failures = 0 } = query.data ?? {}
  const hasFailed = !summary && !!query.error

  return (
    <ConsolePage
      title={isInspect ? `经营驾驶舱 · ${inspect?.city ?? ''}（巡检代管）` : '经营驾驶舱'}
      subtitle={
        isInspect
          ? `巡检代管 · 数据锁定 ${inspect?.regionName ?? ''} · 以城市管理者视角可编辑`
          : '数据按权限隔离 · 每15秒自动刷新'
      }
    >
      {inspect ? <RegionTiles regionId={inspect.regionId} /> : null}
      {hasFailed ? <FailureNotice query={query} /> : <TodayTiles {...summary} />}
      {failures >= 2 ? (
        <Notice tone="warning" action={retryOf(query)}>
          数据刷新失败，当前展示为上一次成功数据
        </Notice>
      ) : null}
      {summary || hasFailed ? null : (
        <Section>
          <Loading text="正在加载驾驶舱数据…" />
        </Section>
      )}
      {summary && hasNoData(summary) ? (
        <Section>
          <EmptyState
            icon="chart-line"
            title="暂无经营数据"
            description="首笔订单/注册产生后，这里会自动展示核心指标"
          />
        </Section>
      ) : null}
      {hasFailed ? <NoticesCard query={notices} /> : null}
      {summary ? (
        <>
          <GroupTitle>待办与告警</GroupTitle>
          <TodoCards todos={summary.todos} notices={notices} />
          <GroupTitle>经营分析</GroupTitle>
          <Grid least={440} most={2}>
            <ChartCard label="订单状态分布" empty="暂无订单数据" bars={statusBars(summary)} />
            <ChartCard
              vertical
              label="近30天订单/GMV趋势"
              empty="暂无趋势数据"
              footnote="柱高=GMV（¥），柱顶数字=订单量（单）"
              height={200}
              bars={trendBars(summary)}
            />
            <ChartCard label="持证护理员证书分布" empty="暂无证书数据" bars={certBars(summary)} />
            <ChartCard label="各城市业绩 TOP10" empty="暂无城市业绩数据" bars={cityBars(summary)} />
          </Grid>
        </>
      ) : null}
    </ConsolePage>
  )
}

function TodayTiles(summary: CockpitSummary) {
  const orders = (name: keyof CockpitSummary) => ({ value: asNum(summary[name]), unit: '单' })
  const people = (name: keyof CockpitSummary) => ({ value: asNum(summary[name]), unit: '人' })
  const [total, done] = [summary.fulfillTotal, summary.fulfillDone].map(asNum)
  return (
    <StatTiles
      least={280}
      most={3}
      stats={[
        { label: '今日订单量', icon: 'clipboard-list', ...orders('todayOrders') },
        {
          label: '今日GMV',
          icon: 'coins',
          tone: 'price',
          value: fmtYuan(asNum(summary.todayGmv)),
          note: '已扣除退款',
        },
        { label: '今日完成单', icon: 'circle-check', ...orders('todayCompleted') },
        { label: '今日新增用户', icon: 'users', ...people('todayNewUsers') },
        { label: '今日新增护工', icon: 'user-nurse', ...people('todayNewCaregivers') },
        {
          label: '整体履约率',
          icon: 'gauge-high',
          value: asPct(summary.fulfillRate),
          note: `不含待支付/已取消共 ${total} 单，已完成 ${done} 单`,
        },
      ]}
    />
  )
}

/** A region's figures, which go on being read under other pages too. */
function RegionTiles({ regionId }: { regionId: number }) {
  const query = useQuery(inspectedRegion(regionId))
  if (query.error && !query.data) return <FailureNotice query={query} title="城市数据加载失败" />
  const row = query.data ?? {}
  const stars = asNum(row.avg_star)
  const reviews = asNum(row.review_count)
  return (
    <StatTiles
      stats={[
        { label: '员工/护工', value: asNum(row.caregiver_count), unit: '人' },
        { label: '客户/用户', value: asNum(row.user_count), unit: '人' },
        { label: '订单', value: asNum(row.order_count), unit: '单' },
        { label: 'GMV', value: fmtYuan(asNum(row.gmv)), tone: 'price' },
        {
          label: '评分',
          value: reviews,
          note: `平均 ${stars > 0 ? `${stars.toFixed(1)} 星` : '暂无评分'} · ${reviews} 条评价`,
        },
      ]}
    />
  )
}
