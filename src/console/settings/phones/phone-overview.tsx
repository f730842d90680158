import type { ReactNode } from 'react'
import { View } from 'react-native'
import {
  Button,
  type Column,
  Inline,
  Line,
  Loaded,
  Notice,
  PlainTable,
  retryOf,
  Section,
} from '@/console/kit'
import { useScreenQuery } from '@/core/query/use-screen-query'
import { Tag } from '@/core/ui/status-pill'
import { phoneList, phoneOverview } from './phone-requests'
import { fmtTime, isActive } from './phone-rules'
import type { CityOption, CityPhoneSummary, Phone } from './phone-types'

const SHOWN = 3

function FirstPhones({ phones, empty }: { phones: Phone[]; empty: string }) {
  if (phones.length === 0) return <Line tone="muted">{empty}</Line>
  return (
    <View className="gap-0.5">
      {phones.slice(0, SHOWN).map(({ phone, label }, at) => (
        <Line key={at}>{`· ${phone}${label ? `（${label}）` : ''}`}</Line>
      ))}
      {phones.length > SHOWN && <Line quiet>{`…共 ${phones.length} 条`}</Line>}
    </View>
  )
}

const CountTag = ({ phones, none }: { phones: Phone[]; none: string }) =>
  phones.length > 0 ? (
    <Tag tone="success" text={`${phones.length} 条号码`} />
  ) : (
    <Tag tone="warning" text={none} />
  )

/** Headquarters' list. `onEdit` is for those who may change it. */
export function HqCard({ isEdited, onEdit }: { isEdited: boolean; onEdit?: () => void }) {
  const list = useScreenQuery(phoneList({ scope: 'hq' }))
  return (
    <Section
      title="平台总部客服电话"
      beside={
        <>
          <Inline>
            <Tag tone="brand" text="总部" />
            {list.data && <CountTag phones={list.data.phones} none="暂未配置" />}
          </Inline>
          <View className="ml-auto">
            {onEdit ? (
              <Button kind="text" label={isEdited ? '编辑中' : '编辑'} onPress={onEdit} />
            ) : (
              <Line quiet>由平台总部统一维护，仅可查看</Line>
            )}
          </View>
        </>
      }
    >
      <Loaded query={list}>
        {({ phones }) => <FirstPhones phones={phones} empty="尚未配置平台总部客服电话" />}
      </Loaded>
    </Section>
  )
}

const COLUMNS: Column<CityPhoneSummary>[] = [
  {
    title: '城市',
    width: 200,
    cell: (city) => (
      <>
        <Inline>
          <Line strong tone={isActive(city) ? 'ink' : 'muted'}>
            {city.cityName}
          </Line>
          <Tag tone="muted" text={`编号 ${city.cityId}`} />
          {isActive(city) ? <Tag tone="info" text="城市" /> : <Tag tone="muted" text="已禁用" />}
        </Inline>
        {city.regionName ? <Line quiet>{city.regionName}</Line> : null}
      </>
    ),
  },
  {
    title: '状态',
    width: 180,
    cell: ({ phones, updatedAt }) =>
      phones ? (
        <>
          <CountTag phones={phones} none="未配置客服电话" />
          <Line quiet>{`更新 ${fmtTime(updatedAt)}`}</Line>
        </>
      ) : (
        <Tag tone="danger" text="号码加载失败" />
      ),
  },
  {
    title: '号码',
    width: 220,
    main: true,
    cell: ({ phones }) =>
      phones && <FirstPhones phones={phones} empty="尚未配置，请点击「编辑」录入" />,
  },
]

type Props = {
  cities: CityOption[]
  editedId: number | undefined
  onChoose: (cityId: number) => void
  /** What stands beside the summary. */
  children: ReactNode
}

export function CityOverview({ cities, editedId, onChoose, children }: Props) {
  const overview = useScreenQuery(phoneOverview(cities))
  const unread = overview.data?.filter(({ phones }) => !phones).length
  const missing = overview.data?.filter(({ phones }) => phones?.length === 0).length
  return (
    <>
      <View className="flex-row items-center gap-4">
        <View className="flex-1">
          {unread ? (
            <Notice tone="danger" action={retryOf(overview)}>
              {`${cities.length} 个城市，${unread} 个号码加载失败`}
            </Notice>
          ) : missing === undefined ? null : (
            <Notice tone={missing > 0 ? 'warning' : 'success'}>
              {`${cities.length} 个城市，${missing} 个未配置客服电话`}
            </Notice>
          )}
        </View>
        {children}
      </View>
      <Section title="城市配置总览（点击任一行进入下方编辑区）">
        <Loaded query={overview}>
          {(rows) => (
            <PlainTable
              label="城市配置总览"
              rows={rows}
              columns={COLUMNS}
              onRowPress={({ id }) => onChoose(id)}
              actions={({ id }) => [{ label: '编辑 →', onPress: () => onChoose(id) }]}
              insteadOfActions={({ id }) =>
                id === editedId && <Tag tone="success" text="当前编辑中 ↓" />
              }
            />
          )}
        </Loaded>
      </Section>
    </>
  )
}
