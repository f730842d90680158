import { useState } from 'react'
import { revealIdCard } from '@/console/caregivers/workbench/workbench-requests'
import {
  Button,
  cardFacts,
  clockTime,
  Drawer,
  dotted,
  Facts,
  FailureNotice,
  FormGroup,
  Inline,
  Line,
  Notice,
  OnlinePanel,
  onlineDuration,
  useOnline,
  useOpened,
} from '@/console/kit'
import { useAction } from '@/core/query/use-action'
import { useScreenQuery } from '@/core/query/use-screen-query'
import { Tag } from '@/core/ui/status-pill'
import { onlineDetail } from '../elder-requests'
import { baseFacts, orderFacts, statusText } from './online-facts'
import type { CaregiverOnlineDetail, OnlineCaregiverRow } from './online-types'

export function OnlineCaregivers() {
  const online = useOnline<OnlineCaregiverRow>('caregiver')
  const opened = useOpened<OnlineCaregiverRow>()
  return (
    <>
      <OnlinePanel
        title="实时在线护理员"
        empty="当前无在线护理员"
        query={online}
        onOpen={opened.open}
      >
        {lineOf}
      </OnlinePanel>
      {opened.item && online.data && (
        <CaregiverDrawer
          key={opened.item.id}
          row={opened.item}
          now={online.data.readAt}
          onClose={opened.close}
        />
      )}
    </>
  )
}

function lineOf(row: OnlineCaregiverRow, now: number) {
  const name = row.name || row.nickname || '未命名护理员'
  return {
    name,
    who: (
      <>
        <Inline>
          <Line strong>{name}</Line>
          <Tag text={statusText(row.status)} tone={row.status === 'active' ? 'success' : 'muted'} />
        </Inline>
        <Line quiet>{dotted(row.phone_masked, row.city, row.area_name)}</Line>
      </>
    ),
    when: (
      <>
        <Line quiet tone="success">
          在线 {onlineDuration(row.online_since, now)}
        </Line>
        <Line quiet>活跃 {clockTime(row.last_seen_at)}</Line>
      </>
    ),
  }
}

type DrawerProps = { row: OnlineCaregiverRow; now: number; onClose: () => void }

function CaregiverDrawer({ row, now, onClose }: DrawerProps) {
  const query = useScreenQuery(onlineDetail(row.id))
  const detail = query.data ?? {}
  return (
    <Drawer title="在线护理员详情" onClose={onClose}>
      <FailureNotice query={query} />
      <FormGroup title="基础信息">
        <Facts facts={baseFacts(row, detail, now)} />
      </FormGroup>
      <FormGroup title="订单数据">
        <Facts facts={orderFacts(row, detail)} />
      </FormGroup>
      <FormGroup title="证件信息">
        <Facts facts={cardFacts(detail.base?.id_card_info)} />
      </FormGroup>
      <Sensitive id={row.id} base={detail.base} />
    </Drawer>
  )
}

/** Her ID number. The whole one lives here alone, and goes with the drawer. */
function Sensitive({ id, base }: { id: number } & Pick<CaregiverOnlineDetail, 'base'>) {
  const [{ number, refusal }, setOutcome] = useState<{ number?: string; refusal?: string }>({})
  const reveal = useAction(() => revealIdCard(id), {
    reload: false,
    failed: () => setOutcome({ refusal: '无权查看该护理员信息' }),
    onDone: ({ id_card_no_full }) =>
      setOutcome(
        id_card_no_full ? { number: id_card_no_full } : { refusal: '无权查看完整身份证号' },
      ),
  })
  const address = base?.id_card_info?.address_masked
  return (
    <FormGroup title="敏感信息">
      <Inline>
        <Line tone="muted">身份证号</Line>
        <Line strong>{number ?? (refusal ? '无权查看' : base?.id_card_masked || '-')}</Line>
        {number ? (
          <Line quiet tone="success">
            本次查看已记录
          </Line>
        ) : null}
        {number || refusal ? null : (
          <Button
            kind="text"
            label="查看完整"
            busyLabel="加载中…"
            busy={reveal.isBusy}
            onPress={reveal.run}
          />
        )}
      </Inline>
      {address ? <Facts facts={[{ label: '身份证住址', value: address }]} /> : null}
      {refusal ? <Notice tone="danger">{refusal}</Notice> : null}
    </FormGroup>
  )
}
