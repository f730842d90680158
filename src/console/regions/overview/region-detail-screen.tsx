import {
  ConsolePage,
  EmptyState,
  Facts,
  Figures,
  Lane,
  Lanes,
  Line,
  Loaded,
  Section,
  StatTiles,
} from '@/console/kit'
import { ApiError } from '@/core/api/api'
import { fmtDateTime, fmtYuan, regionScopeLabel } from '@/core/format/format'
import { useScreenQuery } from '@/core/query/use-screen-query'
import { asId } from '@/core/router/params'
import { useSafeRouter, useSafeSearchParams } from '@/core/router/safe-router'
import { StatusPill } from '@/core/ui/status-pill'
import { type RegionOverviewDetail, regionStatistics } from './overview-requests'
import { inChargeText, orgText } from './overview-rules'

const PARAMS = { id: asId }

export function AdminRegionOverviewDetailScreen() {
  const router = useSafeRouter()
  const { id } = useSafeSearchParams(PARAMS)
  const query = useScreenQuery({ ...regionStatistics(id ?? 0), enabled: id !== undefined })
  const back = () => router.backOr('/admin/region-overview')
  const isRefused = query.error instanceof ApiError && [403, 404].includes(query.error.status)
  if (id === undefined || isRefused) {
    return (
      <EmptyState title="点位不存在或无权查看" actions={[{ label: '返回总览', onPress: back }]} />
    )
  }

  const region = query.data?.region
  return (
    <ConsolePage
      title={region?.region_name || '点位详情'}
      subtitle={query.data && regionScopeLabel(region, '-')}
      onBack={back}
      beside={
        region && (
          <StatusPill
            status={
              region.is_enable ? { text: '启用', tone: 'success' } : { text: '停用', tone: 'muted' }
            }
          />
        )
      }
    >
      <Loaded query={query}>{(detail) => <Statistics {...detail} />}</Loaded>
    </ConsolePage>
  )
}

function Statistics({ region, orders, users, caregivers, reviews }: RegionOverviewDetail) {
  return (
    <>
      {region && (
        <Section title="基本信息">
          <Facts
            facts={[
              { label: '运营负责人', value: inChargeText(region) },
              { label: '主账号', value: String(region.master_count ?? 0) },
              { label: '员工账号', value: String(region.staff_count ?? 0) },
              { label: '归属组织', value: orgText(region) },
              { label: '创建时间', value: fmtDateTime(region.create_time) },
            ]}
          />
        </Section>
      )}
      {orders && (
        <Lanes>
          <Lane width={480}>
            <Section
              title="订单概览"
              beside={<Line quiet>最近活动 {fmtDateTime(orders.last_active_at)}</Line>}
            >
              <Figures
                figures={[
                  { label: '订单总数', value: orders.total },
                  { label: '已完成', value: orders.completed },
                  { label: '完成率', value: `${orders.completion_rate}%` },
                  { label: '今日订单', value: orders.today },
                  { label: '本月订单', value: orders.month },
                ]}
              />
            </Section>
          </Lane>
          <Lane width={480}>
            <Section title="收入概览（GMV）" beside={<Line quiet>已扣除退款</Line>}>
              <Figures
                figures={[
                  { label: '累计 GMV', value: fmtYuan(orders.gmv), tone: 'price' },
                  { label: '今日 GMV', value: fmtYuan(orders.today_gmv), tone: 'price' },
                  { label: '本月 GMV', value: fmtYuan(orders.month_gmv), tone: 'price' },
                ]}
              />
            </Section>
          </Lane>
        </Lanes>
      )}
      {users && caregivers && (
        <StatTiles
          stats={[
            {
              label: '用户',
              icon: 'users',
              value: users.total,
              note: `今日新增 ${users.new_today} · 近30天 ${users.new_30d}`,
            },
            {
              label: '护工',
              icon: 'user-nurse',
              value: caregivers.total,
              note: `在线 ${caregivers.online} · 待完善 ${caregivers.draft}`,
            },
          ]}
        />
      )}
      {reviews && (
        <Section title="评价概览">
          <Figures
            figures={[
              { label: '评价数', value: reviews.count },
              { label: '平均分', value: reviews.count > 0 ? reviews.avg_star : '-' },
              { label: '好评率', value: reviews.count > 0 ? `${reviews.good_rate}%` : '-' },
            ]}
          />
        </Section>
      )}
    </>
  )
}
