import { useState } from 'react'
import { View } from 'react-native'
import {
  type Column,
  ConsolePage,
  EmptyState,
  Line,
  Table,
  useOpened,
  useWholeList,
} from '@/console/kit'
import { useAction } from '@/core/query/use-action'
import { useScreenQuery } from '@/core/query/use-screen-query'
import { StatusPill, Tag } from '@/core/ui/status-pill'
import { useAuth } from '@/session/auth-context'
import { staffList, toggleStaffStatus } from '../account-requests'
import { type AdminAccount, isActive } from '../admin-account'
import { matchSubBackend } from '../sub-backends/presets'
import { NewStaffDialog, StaffPermissionsDialog } from './staff-dialogs'
import { positionLabel } from './staff-rules'

const COLUMNS: Column<AdminAccount>[] = [
  {
    title: '员工',
    width: 280,
    main: true,
    cell: ({ name, username, phone }) => (
      <>
        <Line strong>{name}</Line>
        <Line quiet>{`@${username} · ${phone || '未填手机号'}`}</Line>
      </>
    ),
  },
  {
    title: '状态',
    width: 140,
    cell: (staff) => (
      <StatusPill
        status={
          isActive(staff) ? { text: '启用中', tone: 'success' } : { text: '已禁用', tone: 'muted' }
        }
      />
    ),
  },
  {
    title: '岗位',
    width: 180,
    cell: ({ role }) => <Tag text={positionLabel(role)} tone="muted" />,
  },
  {
    title: '模块',
    width: 180,
    cell(staff) {
      const preset = matchSubBackend(staff)
      return <Tag text={preset?.label ?? '未归属模块'} tone={preset?.tone ?? 'warning'} />
    },
  },
]

export function BranchAccountsScreen() {
  const { profile } = useAuth()
  if (profile?.accountType === 'region_master') return <Staff />
  return (
    <View className="flex-1 justify-center bg-page">
      <EmptyState icon="key" title="仅城市主账号可管理本城市员工子账号" />
    </View>
  )
}

function Staff() {
  const list = useWholeList(useScreenQuery(staffList), (accounts) =>
    accounts.filter(({ account_type }) => account_type === 'region_staff'),
  )
  const [isAdding, setAdding] = useState(false)
  const trimmed = useOpened<AdminAccount>()
  const status = useAction(toggleStaffStatus, {
    failed: { otherwise: '操作失败，请稍后重试' },
    perInput: true,
  })
  return (
    <ConsolePage
      title="员工子账号"
      subtitle="本区域员工功能权限裁剪 · 默认全关，按岗位勾选开通"
      actions={[
        { label: '新增子账号', kind: 'primary', icon: 'plus', onPress: () => setAdding(true) },
      ]}
    >
      <Table
        label="员工子账号"
        list={list}
        columns={COLUMNS}
        empty="暂无员工子账号"
        actionsWidth={160}
        actions={(staff) => [
          { label: '功能权限', onPress: () => trimmed.open(staff) },
          !(staff.was_master && !isActive(staff)) && {
            label: isActive(staff) ? '禁用' : '启用',
            kind: isActive(staff) ? 'danger' : 'text',
            disabled: status.input?.id === staff.id,
            onPress: () => status.run(staff),
          },
        ]}
      />
      {isAdding ? <NewStaffDialog onClose={() => setAdding(false)} /> : null}
      {trimmed.item ? (
        <StaffPermissionsDialog account={trimmed.item} onClose={trimmed.close} />
      ) : null}
    </ConsolePage>
  )
}
