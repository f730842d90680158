import { useState } from 'react'
import { View } from 'react-native'
import {
  Button,
  cardFacts,
  Drawer,
  dotted,
  Facts,
  FailureNotice,
  fmtAmount,
  Inline,
  Line,
  Notice,
  OnlinePanel,
  onlineDuration,
  Section,
  timeText,
  type useOnline,
  useOpened,
} from '@/console/kit'
import { useAction } from '@/core/query/use-action'
import { useScreenQuery } from '@/core/query/use-screen-query'
import { Tag } from '@/core/ui/status-pill'
import { LocationPanels } from '../location/location-panel'
import { revealSensitive, userDetail } from '../user-requests'
import { UNNAMED } from '../user-texts'
import type { FamilyUserDetail, OnlineFamilyUser, SensitiveRevealAnswer } from '../user-types'

export function OnlineUsers({ query }: { query: ReturnType<typeof useOnline<OnlineFamilyUser>> }) {
  const { item, open, close } = useOpened<OnlineFamilyUser>()
  const { data } = query
  return (
    <>
      <OnlinePanel title="实时在线用户" empty="当前无在线用户" query={query} onOpen={open}>
        {lineOf}
      </OnlinePanel>
      {item && data && <UserDrawer key={item.id} row={item} now={data.readAt} onClose={close} />}
    </>
  )
}

function lineOf(row: OnlineFamilyUser, now: number) {
  const name = row.real_name || row.nickname || UNNAMED
  return {
    name,
    who: (
      <>
        <Inline>
          <Line strong>{name}</Line>
          {row.member_level ? <Tag text={row.member_level} tone="muted" /> : null}
        </Inline>
        <Line quiet>{dotted(row.phone_masked, row.city)}</Line>
      </>
    ),
    when: (
      <>
        <Line quiet tone="success">
          在线 {onlineDuration(row.online_since, now)}
        </Line>
        <Line quiet>活跃 {timeText(row.last_seen_at)}</Line>
      </>
    ),
  }
}

type DrawerProps = { row: OnlineFamilyUser; now: number; onClose: () => void }

/** A family that is online. The row stands in for what the detail has not brought. */
function UserDrawer({ row, now, onClose }: DrawerProps) {
  const query = useScreenQuery({ ...userDetail(row.id, { noRetry: true }), gcTime: 0 })
  const { base, rights, orders } = query.data ?? {}
  const isBanned = rights?.account_status === 'banned'
  return (
    <Drawer title="在线用户详情" onClose={onClose}>
      <FailureNotice query={query} />
      <Section title="基础信息" icon="user">
        <Facts
          facts={[
            {
              label: '真实姓名',
              value: base?.real_name || row.real_name || base?.nickname || row.nickname || UNNAMED,
            },
            { label: '昵称', value: base?.nickname || row.nickname || '-' },
            { label: '会员等级', value: rights?.member_level || row.member_level || '-' },
            {
              label: '实名认证',
              value: base?.id_verified == null ? '-' : base.id_verified ? '已实名' : '未实名',
            },
            {
              label: '城市与归属',
              value: dotted(row.city, row.attribution === 'assigned' ? '已归属' : '未归属'),
            },
            { label: '注册时间', value: timeText(base?.created_at) },
            { label: '最后登录', value: timeText(row.last_login) },
            { label: '最近活跃', value: timeText(row.last_seen_at) },
            { label: '在线时长', value: onlineDuration(row.online_since, now), tone: 'success' },
            {
              label: '账号状态',
              value: isBanned ? '已封禁' : '正常',
              tone: isBanned ? 'danger' : 'success',
            },
          ]}
        />
      </Section>
      <LocationPanels user={row} />
      <Section title="订单数据" icon="receipt">
        <Facts
          facts={[
            { label: '累计订单', value: String(orders?.order_count ?? row.order_count ?? 0) },
            { label: '已完单', value: String(orders?.done_count ?? '-') },
            { label: '消费金额', value: orders ? fmtAmount(orders.total_spent) : '-' },
          ]}
        />
      </Section>
      <Section title="证件信息" icon="id-card">
        <Facts facts={cardFacts(base?.id_card_info)} />
      </Section>
      <Sensitive row={row} card={base?.id_card_info} />
    </Drawer>
  )
}

type Field = keyof SensitiveRevealAnswer

type SensitiveProps = { row: OnlineFamilyUser; card: FamilyUserDetail['base']['id_card_info'] }

/** The masked values of a family. The whole ones live here alone, and go with the drawer. */
function Sensitive({ row, card }: SensitiveProps) {
  // Null for a field that was denied.
  const [revealed, setRevealed] = useState<SensitiveRevealAnswer>({})
  const [hasFailed, setFailed] = useState(false)
  const reveal = useAction(
    async (field: Field) => {
      setFailed(false)
      return (await revealSensitive(row.id))[field] || null
    },
    {
      reload: false,
      failed: () => setFailed(true),
      onDone: (value, field) => setRevealed((old) => ({ ...old, [field]: value })),
    },
  )

  function line(label: string, field: Field, masked?: string | null, mayAsk = true) {
    const value = revealed[field]
    return (
      <View role="group" aria-label={label} className="min-h-8 flex-row items-center gap-4">
        <View className="w-20">
          <Line tone="muted">{label}</Line>
        </View>
        <View className="flex-1">
          <Line strong>{value === null ? '无权查看' : value || masked || '-'}</Line>
        </View>
        {value ? (
          <Line quiet tone="success">
            本次查看已记录
          </Line>
        ) : null}
        {value === undefined && mayAsk ? (
          <Button
            kind="text"
            label="查看完整"
            busyLabel="加载中…"
            busy={reveal.input === field}
            disabled={reveal.isBusy}
            onPress={() => reveal.run(field)}
          />
        ) : null}
      </View>
    )
  }

  return (
    <Section title="敏感信息" icon="key">
      <View>
        {line('手机号', 'phone_full', row.phone_masked)}
        {line('身份证号', 'id_card_no', row.id_card_masked)}
        {card &&
          line(
            '身份证住址',
            'id_address',
            card.address_masked,
            card.can_view_full_address === true,
          )}
      </View>
      {hasFailed ? <Notice tone="danger">无权查看该用户信息</Notice> : null}
    </Section>
  )
}
