import { useState } from 'react'
import { View } from 'react-native'
import {
  Chips,
  type Column,
  ConsolePage,
  EmptyState,
  FilterBar,
  IconButton,
  Inline,
  Line,
  Loading,
  retryOf,
  StatTiles,
  Table,
  useWholeList,
} from '@/console/kit'
import { failureText } from '@/core/api/api'
import { inChina } from '@/core/format/china-time'
import { momentOf } from '@/core/format/format'
import { useScreenQuery } from '@/core/query/use-screen-query'
import { Tag } from '@/core/ui/status-pill'
import { Text } from '@/core/ui/text'
import { attributionReport, type CityAttributionEntity, cityNames } from './attribution-requests'
import {
  attributedCount,
  ENTITY_FILTERS,
  type EntityFilter,
  entityLabel,
  passes,
  spreadOf,
} from './attribution-rules'

const figure = { width: 68, align: 'end' } as const

const COLUMNS: Column<CityAttributionEntity>[] = [
  {
    title: '实体',
    width: 212,
    main: true,
    cell: ({ entity, remark }) => (
      <>
        <Line strong>{entityLabel(entity)}</Line>
        <Line quiet>{remark}</Line>
      </>
    ),
  },
  {
    title: '归属方式',
    width: 176,
    cell: ({ strategy, has_city_column }) => (
      <Inline>
        {strategy === 'direct' ? (
          <Tag tone="success" text="直连列" />
        ) : (
          <Tag tone="info" text="派生关联" />
        )}
        {has_city_column ? (
          <Tag tone="success" text="有 city_id 列" />
        ) : (
          <Tag tone="warning" text="无独立列" />
        )}
      </Inline>
    ),
  },
  {
    title: '存储',
    width: 260,
    cell: ({ table, city_field }) => (
      <>
        <Line quiet>
          表：<Text className="text-small web:font-mono">{table}</Text>
        </Line>
        <Text selectable numberOfLines={1} className="max-w-full text-small text-muted">
          隔离字段：{city_field}
        </Text>
      </>
    ),
  },
  { title: '总数', ...figure, cell: ({ total }) => total },
  { title: '已归属', ...figure, cell: (one) => <Line tone="success">{attributedCount(one)}</Line> },
  {
    title: '未归属',
    ...figure,
    cell: ({ null_count }) => <Line tone={null_count > 0 ? 'price' : 'muted'}>{null_count}</Line>,
  },
  { title: '填充率', ...figure, cell: ({ fill_rate }) => `${fill_rate}%` },
]

export function AdminAuditCityAttributionScreen() {
  const query = useScreenQuery(attributionReport)
  const names = useScreenQuery(cityNames).data
  const list = useWholeList(
    query,
    ({ entities }, { shown }) =>
      (entities ?? [])
        .filter((one) => passes(one, shown))
        .map((one) => ({ ...one, id: one.entity })),
    { shown: '' as EntityFilter },
  )
  const [opened, setOpened] = useState<string>()
  const toggle = ({ entity }: CityAttributionEntity) =>
    setOpened(entity === opened ? undefined : entity)
  const unfold: Column<CityAttributionEntity> = {
    title: '分布',
    width: 52,
    cell: (one) => (
      <IconButton
        icon={one.entity === opened ? 'chevron-up' : 'chevron-down'}
        label={`${one.entity === opened ? '收起' : '展开'}${entityLabel(one.entity)}的城市分布`}
        onPress={() => toggle(one)}
      />
    ),
  }
  const { summary, generatedAt } = query.data ?? {}

  return (
    <ConsolePage
      title="城市归属体检"
      subtitle="逐一核对实体是否具备城市归属字段、填充率与未归属分布（总部专属 · 实时统计）"
      refreshLabel="重新体检"
    >
      {query.error ? (
        // An old report is no verdict on the records as they are now.
        <EmptyState
          failed
          title={failureText(query.error, '加载失败')}
          actions={[retryOf(query)]}
        />
      ) : query.data ? (
        <>
          <StatTiles
            stats={[
              { label: '实体总数', value: summary?.total_entities ?? 0 },
              { label: '直连 city_id 列', value: summary?.direct ?? 0, tone: 'success' },
              { label: '派生关联', value: summary?.derived ?? 0, tone: 'info' },
              { label: '未归属总数', value: summary?.null_total ?? 0, tone: 'warning' },
            ]}
          />
          <FilterBar>
            <Chips label="范围" choices={ENTITY_FILTERS} {...list.filter('shown')} />
          </FilterBar>
          <Table
            list={list}
            label="实体"
            columns={[...COLUMNS, unfold]}
            empty="暂无符合条件的实体"
            onRowPress={toggle}
            note={(one) => one.entity === opened && <Spread cities={spreadOf(one, names)} />}
          />
          {generatedAt ? (
            <Line quiet>
              体检时间：{inChina(momentOf(generatedAt)).format('YYYY/M/D HH:mm:ss')}
            </Line>
          ) : null}
        </>
      ) : (
        <Loading text="正在体检各实体城市归属…" />
      )}
    </ConsolePage>
  )
}

function Spread({ cities }: { cities: ReturnType<typeof spreadOf> }) {
  return (
    <View className="gap-2 rounded-md border border-line bg-surface p-3">
      <Line strong>城市分布（distinct_cities）</Line>
      <Inline>
        {cities.length === 0 && <Line quiet>暂无城市分布</Line>}
        {cities.map(({ id, name, count }) => (
          <Tag key={id} tone="brand" text={`${name} ${count}`} />
        ))}
      </Inline>
    </View>
  )
}
