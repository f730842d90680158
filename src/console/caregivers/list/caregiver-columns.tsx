import { type Column, fmtAmount, IconButton, Inline, Line } from '@/console/kit'
import { dialPhone } from '@/core/shell/open-external'
import { StatusPill, Tag } from '@/core/ui/status-pill'
import type { AdminCaregiverRecord } from '../caregiver-record'
import { ACCOUNT_STATES, accStatus, listedPhone, verifyState } from './list-rules'

type Row = AdminCaregiverRecord

const UNNAMED = '未命名护工'

const figure = (title: string, width: number, of: (row: Row) => number | undefined) =>
  ({ title, width, align: 'end', cell: (row) => of(row) ?? 0 }) satisfies Column<Row>

export const CAREGIVER_COLUMNS: Column<Row>[] = [
  {
    title: '护工',
    width: 116,
    main: true,
    cell: ({ id, name, current_level }) => (
      <>
        <Inline>
          <Line strong>{name || UNNAMED}</Line>
          <Tag text={current_level || '未定级'} tone={current_level ? 'info' : 'muted'} />
        </Inline>
        <Line quiet>ID {id}</Line>
      </>
    ),
  },
  {
    title: '手机号',
    width: 148,
    cell: ({ name, phone, phone_full }) => (
      <Inline>
        <Line>{listedPhone(phone)}</Line>
        {phone_full ? (
          <IconButton
            icon="phone"
            tone="brand"
            label={`拨打${name || UNNAMED}的电话`}
            onPress={() => dialPhone(phone_full)}
          />
        ) : null}
      </Inline>
    ),
  },
  { title: '城市', width: 72, cell: (row) => row.city_name || row.area_name || '未知城市' },
  figure('行为分', 60, (row) => row.behavior_score),
  figure('累计接单', 72, (row) => row.service_count),
  figure('本月', 48, (row) => row.month_orders),
  { title: '余额', width: 104, align: 'end', cell: (row) => fmtAmount(row.balance) },
  figure('被投诉', 60, (row) => row.complaint_count),
  {
    title: '状态',
    width: 100,
    main: true,
    cell: (row) => (
      <Inline>
        <StatusPill status={ACCOUNT_STATES[accStatus(row)]} />
        <Tag {...verifyState(row)} />
      </Inline>
    ),
  },
]
