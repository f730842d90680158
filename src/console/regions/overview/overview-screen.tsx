import {
  ALL,
  asChoices,
  CardGrid,
  Chips,
  ConsolePage,
  EmptyState,
  FilterBar,
  QuickSearch,
  type Stat,
  StatTiles,
  useWholeList,
} from '@/console/kit'
import { fmtYuan } from '@/core/format/format'
import { useScreenQuery } from '@/core/query/use-screen-query'
import { useLinkTo } from '@/core/router/safe-router'
import { useAuth } from '@/session/auth-context'
import { type OverviewRow, type RegionOverviewSummary, regionOverview } from './overview-requests'
import { citiesOf, isListed, type Narrowing, provincesOf } from './overview-rules'
import { RegionCard } from './region-card'
import { useCityEntry } from './use-city-entry'

const NO_FILTERS: Narrowing = { province: '', city: '', keyword: '' }

const choicesOf = (all: string, names: string[]) => [{ ...ALL, label: all }, ...asChoices(names)]

export function AdminRegionOverviewScreen() {
  const { profile } = useAuth()
  if (profile?.adminRole === 'hq_admin') return <Overview />
  return <EmptyState icon="lock" title="仅超级管理总部可查看全国点位总览" />
}

function Overview() {
  const linkTo = useLinkTo()
  const query = useScreenQuery(regionOverview)
  const list = useWholeList(
    query,
    ({ regions }, narrowing) =>
      regions
        .filter((row) => isListed(row, narrowing))
        .map((row) => ({ ...row, id: row.region_id })),
    NO_FILTERS,
  )
  const inspection = useCityEntry('inspect')
  const delegation = useCityEntry('delegate')
  const { province } = list.filters
  const regions = query.data?.regions ?? []
  const cities = citiesOf(regions, province)
  const detailOf = (row: OverviewRow) => linkTo(`/admin/region-overview/${row.region_id}`)

  return (
    <ConsolePage
      title="全国点位总览"
      subtitle="统一观测旗下全部授权运营点位 · 只读统计 · 点击卡片查看该点位后台数据全貌"
    >
      {query.data && (
        <>
          <StatTiles stats={totalsOf(query.data.summary)} />
          <FilterBar>
            <QuickSearch placeholder="搜索区域名称 / 省市 / 负责人" {...list.filter('keyword')} />
            <Chips
              label="省份"
              choices={choicesOf('全部省份', provincesOf(regions))}
              value={province}
              toggles
              onChange={(to) => list.setFilters({ province: to, city: '' })}
            />
            {cities.length > 0 && (
              <Chips
                label="城市"
                choices={choicesOf('全部城市', cities)}
                toggles
                {...list.filter('city')}
              />
            )}
          </FilterBar>
        </>
      )}
      <CardGrid
        list={list}
        label="点位"
        least={440}
        empty="暂无匹配的点位"
        card={(row) => <RegionCard row={row} />}
        cardLink={detailOf}
        actions={(row) => [
          row.is_enable && row.master_count === 0
            ? {
                label: '去分配负责人',
                kind: 'warning',
                ...linkTo(`/admin/regions?regionId=${row.region_id}`),
              }
            : { label: '进入后台巡检', ...inspection(row) },
          { label: '代管进入', ...delegation(row) },
          { label: '查看详情', ...detailOf(row) },
        ]}
      />
    </ConsolePage>
  )
}

const totalsOf = (summary: RegionOverviewSummary): Stat[] => [
  { label: '授权点位总数', value: summary.total_regions ?? 0, note: '区域直营实例' },
  { label: '启用中点数', value: summary.enabled_regions ?? 0, note: '正常运营状态' },
  {
    label: '覆盖省市',
    value: `${summary.province_count ?? 0} 省 · ${summary.city_count ?? 0} 市`,
    note: '全国授权范围',
  },
  {
    label: '全国在营订单',
    value: summary.total_orders ?? 0,
    note: `今日 ${summary.today_orders ?? 0}`,
  },
  {
    label: '全国 GMV',
    value: fmtYuan(summary.total_gmv),
    note: `今日 ${fmtYuan(summary.today_gmv)} · 本月 ${fmtYuan(summary.month_gmv)}`,
    tone: 'price',
  },
]
