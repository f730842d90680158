import {
  Chips,
  type Column,
  ConsolePage,
  FilterBar,
  Inline,
  Line,
  SearchField,
  Table,
  useList,
  useOpened,
} from '@/console/kit'
import { fmtDate } from '@/core/format/format'
import { Tag } from '@/core/ui/status-pill'
import { levelBadge, levelChoices } from '../conclusion'
import { elderList } from '../elder-requests'
import { ArchiveDrawer } from './archive-drawer'
import {
  ageText,
  assessedLine,
  countLine,
  genderText,
  ID_CARD_CHOICES,
  isExpired,
  keeperName,
} from './archive-rules'
import type { ElderRow } from './archive-types'

const LEVEL_CHOICES = levelChoices('失能等级全部')

const COLUMNS: Column<ElderRow>[] = [
  {
    title: '老人',
    width: 220,
    main: true,
    cell: (elder) => (
      <Inline>
        <Line strong>{elder.name || '未命名'}</Line>
        <Line tone="muted">{ageText(elder.age)}</Line>
        <Line tone="muted">{genderText(elder.gender)}</Line>
        {elder.care_level ? <Tag text={elder.care_level} tone="neutral" /> : null}
      </Inline>
    ),
  },
  {
    title: '失能评估',
    width: 290,
    main: true,
    cell: (elder) => (
      <>
        <Tag {...levelBadge(elder.disability_level)} />
        {assessedLine(elder) ? (
          <Line quiet strong={isExpired(elder)} tone={isExpired(elder) ? 'danger' : 'muted'}>
            {assessedLine(elder)}
          </Line>
        ) : null}
      </>
    ),
  },
  {
    title: '身份证号',
    width: 160,
    cell: ({ has_id_card, id_card_masked }) =>
      (has_id_card && id_card_masked) || <Tag text="身份证待完善" tone="warning" />,
  },
  {
    title: '家属',
    width: 240,
    main: true,
    cell: (elder) => (
      <>
        <Line>
          家属 {keeperName(elder)}（{elder.user_phone_masked}）
        </Line>
        <Line quiet>建档于 {fmtDate(elder.created_at)}</Line>
      </>
    ),
  },
]

export function AdminEldersScreen() {
  const list = useList(elderList, { keyword: '', idCard: '', level: '' })
  const opened = useOpened<ElderRow>()
  return (
    <ConsolePage title="老人档案">
      <FilterBar>
        <SearchField
          placeholder="搜索老人姓名/家属手机号/身份证号"
          button="搜索"
          {...list.filter('keyword')}
        />
        <Chips label="身份证" choices={ID_CARD_CHOICES} {...list.filter('idCard')} />
        <Chips label="等级" choices={LEVEL_CHOICES} {...list.filter('level')} />
      </FilterBar>
      <Table
        label="老人档案"
        list={list}
        columns={COLUMNS}
        toolbar={list.rows && <Line quiet>{countLine(list.total, list.filters)}</Line>}
        empty="暂无老人档案数据"
        onRowPress={opened.open}
        actionsWidth={64}
        actions={(elder) => [{ label: '详情', onPress: () => opened.open(elder) }]}
      />
      {opened.item && <ArchiveDrawer id={opened.item.id} onClose={opened.close} />}
    </ConsolePage>
  )
}
