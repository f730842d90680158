import { View } from 'react-native'
import {
  Button,
  type Column,
  EmptyState,
  Lane,
  Lanes,
  Line,
  Loaded,
  PlainTable,
  Section,
} from '@/console/kit'
import { useScreenQuery } from '@/core/query/use-screen-query'
import { searchStats } from './search-requests'
import { conversionOf, type SearchStats } from './search-tuning'

type Row<List extends keyof SearchStats> = NonNullable<SearchStats[List]>[number]

const KEYWORD: Column<{ keyword: string }> = {
  title: '搜索词',
  width: 140,
  main: true,
  cell: ({ keyword }) => keyword,
}

const HOT: Column<Row<'hot'>>[] = [
  KEYWORD,
  { title: '搜索次数', width: 104, align: 'end', cell: ({ searches }) => `搜索 ${searches}` },
  { title: '点击次数', width: 104, align: 'end', cell: ({ clicks }) => `点击 ${clicks}` },
  { title: '转化率', width: 104, align: 'end', cell: (row) => `转化 ${conversionOf(row)}%` },
]

const MISSED: Column<Row<'noResult'>>[] = [
  KEYWORD,
  {
    title: '次数',
    width: 104,
    align: 'end',
    cell: ({ count }) => <Line tone="warning">{count} 次</Line>,
  },
]

export function SearchStatsCard() {
  const stats = useScreenQuery(searchStats)
  return (
    <Section
      icon="chart-column"
      title="搜索数据统计"
      beside={
        <View className="ml-auto">
          <Button label="刷新" icon="rotate" busy={stats.isFetching} onPress={stats.refetch} />
        </View>
      }
    >
      <Loaded query={stats}>
        {({ hot, noResult }) =>
          hot?.length || noResult?.length ? (
            <Lanes>
              <Keywords title="热门搜索词（Top 30）" rows={hot ?? []} columns={HOT} />
              {noResult?.length ? (
                <Keywords
                  title="无结果搜索词（建议补充词库或服务配置）"
                  rows={noResult}
                  columns={MISSED}
                />
              ) : null}
            </Lanes>
          ) : (
            <EmptyState
              icon="magnifying-glass"
              title="暂无搜索数据，家属端产生搜索后此处展示热门词、转化率与无结果词"
            />
          )
        }
      </Loaded>
    </Section>
  )
}

function Keywords<Counted>({
  title,
  rows,
  columns,
}: {
  title: string
  rows: Counted[]
  columns: Column<Counted>[]
}) {
  return (
    <Lane width={470}>
      <Line strong>{title}</Line>
      <PlainTable<Counted & { id: number }>
        label={title}
        rows={rows.map((row, id) => ({ ...row, id }))}
        columns={columns}
      />
    </Lane>
  )
}
