import type { UseQueryResult } from '@tanstack/react-query'
import { Figures, Line, Loaded, Section, StatTiles } from '@/console/kit'
import type { DataHubSummary, MedicalCareOverview } from './data-hub-requests'
import * as hub from './hub-formats'
import { Source } from './source'

type Props = {
  query: UseQueryResult<DataHubSummary>
  medical: UseQueryResult<MedicalCareOverview>
}

export function OverviewTab({ query, medical }: Props) {
  return (
    <Source query={query}>
      {(summary, asOf) => (
        <>
          <Line quiet>
            {`互动口径：有效互动 = 赞+评+藏+转（已删除/已驳回不计入），与评论管理同一数据源 · ${asOf}`}
          </Line>
          <SummaryTiles {...summary} />
          <Section title="医疗护理" beside={<Line quiet>总部目录 + 签约机构</Line>}>
            <Loaded query={medical}>{(overview) => <MedicalTiles {...overview} />}</Loaded>
          </Section>
          <Section title="近 7 天互动增量">
            <Figures
              figures={[
                { label: '新增评论', value: summary.interaction?.comment7d ?? 0 },
                { label: '新增点赞', value: summary.interaction?.like7d ?? 0 },
                { label: '30天点赞', value: hub.fmtNum(summary.interaction?.likes30d) },
              ]}
            />
          </Section>
        </>
      )}
    </Source>
  )
}

function SummaryTiles({ content, interaction, service }: DataHubSummary) {
  const {
    totalLikes = 0,
    totalComments = 0,
    totalFavorites = 0,
    totalShares = 0,
  } = interaction ?? {}
  return (
    <StatTiles
      least={240}
      most={3}
      stats={[
        {
          label: '内容发布量',
          icon: 'newspaper',
          value: hub.fmtNum(content?.publishedArticles),
          note: `30天新增 ${content?.articles30d ?? 0} 篇 · 草稿 ${content?.draftArticles ?? 0}`,
        },
        {
          label: '累计阅读量',
          icon: 'eye',
          value: hub.fmtNum(interaction?.totalReads),
          note: `30天阅读 ${hub.fmtNum(interaction?.reads30d)}`,
        },
        {
          label: '累计互动量',
          icon: 'heart',
          value: hub.fmtNum(totalLikes + totalComments + totalShares + totalFavorites),
          note: `赞${hub.fmtNum(totalLikes)} · 评${hub.fmtNum(totalComments)} · 藏${hub.fmtNum(totalFavorites)} · 转${hub.fmtNum(totalShares)}`,
        },
        {
          label: '累计订单',
          icon: 'clipboard-list',
          value: hub.fmtNum(service?.totalOrders),
          note: `30天下单 ${service?.orders30d ?? 0}`,
        },
        {
          label: '累计GMV',
          icon: 'coins',
          tone: 'price',
          value: hub.fmtMoney(service?.totalGmv),
          note: `30天 ${hub.fmtMoney(service?.gmv30d)}`,
        },
        {
          label: '平均评分',
          icon: 'star',
          value: hub.fmtRating(service?.avgRating),
          note: `已完成 ${service?.completedOrders ?? 0} 单`,
        },
      ]}
    />
  )
}

function MedicalTiles({
  orgCount = 0,
  dispatching = 0,
  completed = 0,
  ...rest
}: MedicalCareOverview) {
  return (
    <StatTiles
      least={180}
      stats={[
        {
          label: '在售护理项目',
          icon: 'briefcase-medical',
          value: hub.fmtNum(rest.onSaleItems),
          note: `签约机构 ${orgCount} 家`,
        },
        {
          label: '医疗工单',
          icon: 'file-medical',
          value: hub.fmtNum(rest.ordered),
          note: `履约中 ${dispatching} · 已完成 ${completed}`,
        },
        { label: '质控待处理', icon: 'shield-halved', value: hub.fmtNum(rest.qualityPending) },
        { label: '医疗金额', icon: 'coins', tone: 'price', value: hub.fmtMoney(rest.amountTotal) },
      ]}
    />
  )
}
