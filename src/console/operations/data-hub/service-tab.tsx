import type { UseQueryResult } from '@tanstack/react-query'
import { Line, StatTiles } from '@/console/kit'
import { safeArray } from '@/core/format/safe'
import { ChartCard } from '../chart-card'
import { largest } from '../figures'
import type { DataHubServices } from './data-hub-requests'
import * as hub from './hub-formats'
import { Ranking } from './ranking'
import { Source } from './source'

export function ServiceTab({ query }: { query: UseQueryResult<DataHubServices> }) {
  return (
    <Source query={query}>
      {(services, asOf) => (
        <>
          <Line quiet>{`服务口径：订单不含已删除；GMV 按订单净额 · ${asOf}`}</Line>
          <Tiles {...services} />
          <OrderTrend {...services} />
          <Ranking
            title="热门服务 TOP10（近30天）"
            empty="暂无服务订单"
            rows={safeArray(services.topItems).map(({ name, orders, gmv }) => ({
              title: name,
              value: orders,
              text: `${orders}单 · ${hub.fmtMoney(gmv)}`,
            }))}
          />
        </>
      )}
    </Source>
  )
}

function Tiles({ totals, rates }: DataHubServices) {
  return (
    <StatTiles
      least={240}
      most={3}
      stats={[
        {
          label: '累计订单量',
          icon: 'clipboard-list',
          value: hub.fmtNum(totals?.totalOrders),
          note: `30天下单 ${totals?.orders30d ?? 0}`,
        },
        {
          label: '累计GMV',
          icon: 'coins',
          tone: 'price',
          value: hub.fmtMoney(totals?.totalGmv),
          note: `已预付 ${hub.fmtMoney(totals?.prepaidGmv)}`,
        },
        {
          label: '履约完成率',
          icon: 'circle-check',
          value: hub.fmtPct(rates?.completionRate),
          note: `完成 ${rates?.completedOrders ?? 0} · 取消 ${rates?.cancelledOrders ?? 0}`,
        },
        {
          label: '好评率',
          icon: 'thumbs-up',
          value: hub.fmtPct(rates?.goodRate),
          note: `评价 ${rates?.reviewCount ?? 0} 条`,
        },
        {
          label: '复购率',
          icon: 'repeat',
          value: hub.fmtPct(rates?.repurchaseRate),
          note: `复购用户 ${rates?.repeatUsers ?? 0}/${rates?.totalUsers ?? 0}`,
        },
        {
          label: '护理员评分',
          icon: 'star',
          value: hub.fmtRating(rates?.avgCaregiverStar),
          note: `平台 ${hub.fmtRating(rates?.avgPlatformStar)}`,
        },
      ]}
    />
  )
}

function OrderTrend({ daily }: DataHubServices) {
  const days = safeArray(daily)
  const most = largest(days.map(({ orders }) => orders))
  const peaks = `订单峰值 ${most} 单 · GMV 峰值 ${hub.fmtMoney(largest(days.map(({ gmv }) => gmv)))}`
  return (
    <ChartCard
      vertical
      label="近 30 天订单走势"
      empty="暂无订单数据"
      footnote={days.length > 0 ? peaks : undefined}
      height={140}
      bars={days.map(({ day, orders }) => ({
        label: day.slice(5),
        value: orders,
        text: orders ? undefined : '',
        share: orders ? Math.max(4, (100 * orders) / most) : 0,
      }))}
    />
  )
}
