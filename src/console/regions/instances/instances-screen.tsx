import { useState } from 'react'
import { View } from 'react-native'
import {
  type Column,
  ConsolePage,
  Inline,
  Line,
  Table,
  Toggle,
  useOpened,
  useWholeList,
} from '@/console/kit'
import { useInspect } from '@/console/shell'
import { regionScopeLabel } from '@/core/format/format'
import { useScreenQuery } from '@/core/query/use-screen-query'
import { asId } from '@/core/router/params'
import { useSafeSearchParams } from '@/core/router/safe-router'
import type { StatusEntry } from '@/core/status/status'
import { StatusPill, Tag } from '@/core/ui/status-pill'
import { useLast } from '@/core/use-last'
import { useAuth } from '@/session/auth-context'
import { InstanceDialog } from './instance-dialog'
import { instanceBoard, type RegionInstance } from './instance-requests'
import { useInstanceActions } from './use-instance-actions'

const PARAMS = { regionId: asId }

const STATES = {
  archived: { text: '已归档', tone: 'danger' },
  operating: { text: '运营中', tone: 'success' },
  revoked: { text: '已撤销', tone: 'warning' },
} as const satisfies Record<string, StatusEntry>

type Row = RegionInstance & { id: number }

const COLUMNS: Column<Row>[] = [
  {
    title: '实例',
    width: 180,
    main: true,
    cell: (row) => (
      <View className={`border-l-3 pl-2.5 ${row.is_enable ? 'border-success' : 'border-faint'}`}>
        <Line strong>{row.region_name}</Line>
        <Line quiet>{regionScopeLabel(row, '未标注区域')}</Line>
        <Line quiet>{row.operator}</Line>
      </View>
    ),
  },
  {
    title: '状态',
    width: 96,
    cell: ({ archived_at, is_enable }) => (
      <StatusPill status={STATES[archived_at ? 'archived' : is_enable ? 'operating' : 'revoked']} />
    ),
  },
  {
    title: '账号与机构',
    width: 300,
    main: true,
    cell: (row) => (
      <Inline>
        <Count label="主账号" all={row.master_count} active={row.master_active} />
        <Count label="员工" all={row.staff_count} active={row.staff_active} />
        <Tag text={`机构 ${row.org_name || `#${row.org_root_id}`}`} tone="muted" />
      </Inline>
    ),
  },
]

function Count({ label, all = 0, active }: { label: string; all?: number; active?: number }) {
  return (active ?? all) < all ? (
    <Tag text={`${label} ${all}（启用 ${active}）`} tone="warning" />
  ) : (
    <Tag text={`${label} ${all}`} tone="muted" />
  )
}

export function AdminRegionsScreen() {
  const { profile } = useAuth()
  const isHq = profile?.accountType === 'super_admin' || profile?.roleScope === 'hq'
  const { isReadonly } = useInspect()
  const [withArchived, setWithArchived] = useState(false)
  const query = useScreenQuery(instanceBoard(isHq, withArchived))
  const board = useLast(query.data)
  const list = useWholeList(
    query,
    ({ instances }) => instances.map((one): Row => ({ ...one, id: one.region_id })),
    {},
    { pageSize: Number.POSITIVE_INFINITY },
  )
  const editor = useOpened<{ instance?: RegionInstance }>()
  const { toggleLocalEdit, revoke, restore, unarchive } = useInstanceActions()

  // The instance that a link names opens once, from the list as it is now.
  const { regionId } = useSafeSearchParams(PARAMS)
  const [followedId, setFollowedId] = useState<number>()
  const linked = list.rows?.find((row) => row.id === regionId && !row.archived_at)
  if (
    linked &&
    linked.id !== followedId &&
    board?.library.length &&
    !isReadonly &&
    !query.isFetching
  ) {
    setFollowedId(linked.id)
    editor.open({ instance: linked })
  }

  const localEdit: Column<Row> = {
    title: '本地可改价/上下架',
    width: 150,
    cell: (row) =>
      !row.archived_at && (
        <Toggle
          label={`本地可改价/上下架：${row.region_name}`}
          value={!!row.allow_local_edit}
          disabled={isReadonly}
          onChange={() => toggleLocalEdit.run(row)}
        />
      ),
  }

  function actionsOf(row: Row) {
    const button = (label: string, action: typeof revoke) => ({
      label,
      busy: action.input?.region_id === row.id,
      disabled: isReadonly || action.isBusy,
      onPress: () => action.run(row),
    })
    if (row.archived_at) return [button('恢复', unarchive)]
    return [
      { label: '编辑', disabled: isReadonly, onPress: () => editor.open({ instance: row }) },
      row.is_enable
        ? { ...button('撤销授权', revoke), kind: 'danger' as const }
        : button('恢复授权', restore),
    ]
  }

  return (
    <ConsolePage
      title="区域直营实例"
      subtitle={
        isHq
          ? '与「授权管理」同一份数据互通 · 地区选择已并入统一级联入口 · 禁用实例同步停用该区域全部账号'
          : '当前账号仅可查看本市区域实例，无权新增 / 编辑 / 删除'
      }
      actions={[
        isHq && {
          label: '新建实例',
          kind: 'primary',
          icon: 'plus',
          disabled: isReadonly || !board,
          onPress: () => editor.open({}),
        },
      ]}
    >
      <Table
        label="区域直营实例"
        list={list}
        toolbar={
          isHq && (
            <Toggle
              label="查看已归档"
              text="查看已归档"
              value={withArchived}
              onChange={setWithArchived}
            />
          )
        }
        columns={isHq ? [...COLUMNS, localEdit] : COLUMNS}
        actions={isHq ? actionsOf : undefined}
        actionsWidth={160}
        empty="暂无区域直营实例"
      />
      {editor.item && board && (
        <InstanceDialog instance={editor.item.instance} board={board} onClose={editor.close} />
      )}
    </ConsolePage>
  )
}
