import {
  type Action,
  Button,
  Chips,
  type Column,
  Composed,
  Dialog,
  FilterBar,
  Inline,
  Line,
  Notice,
  RejectDialog,
  Table,
  useOpened,
  useRowAction,
  useWholeList,
  VideoPlayer,
} from '@/console/kit'
import { fmtDateTime } from '@/core/format/format'
import { safeArray } from '@/core/format/safe'
import { useAction } from '@/core/query/use-action'
import { useScreenQuery } from '@/core/query/use-screen-query'
import { StatusPill, Tag } from '@/core/ui/status-pill'
import { approveRecheck, recheckReviews, rejectRecheck } from './recheck-requests'
import type { LivenessReviewRecord, LivenessReviews } from './recheck-types'
import {
  actionLabel,
  deriveState,
  hasVideo,
  listingOf,
  type ReviewTab,
  submissionLine,
} from './recheck-words'

const listedUnder = (answer: LivenessReviews | undefined, { tab }: { tab: ReviewTab }) =>
  safeArray(answer?.records).filter((record) => listingOf(record)?.tab === tab)

const tabLabel = (label: string, count: number) => (count ? `${label} (${count})` : label)

const columnsOf = (
  play: (record: LivenessReviewRecord) => void,
): Column<LivenessReviewRecord>[] => [
  {
    title: '护理员',
    width: 200,
    cell: (record) => (
      <>
        <Line strong>{record.caregiver_name || '护理员'}</Line>
        <Line quiet>
          <Composed
            parts={[
              record.caregiver_phone ?? '',
              `完单 ${record.completed_orders ?? '-'} 单后复检`,
            ]}
          />
        </Line>
      </>
    ),
  },
  {
    title: '状态',
    width: 112,
    cell: (record) => <StatusPill status={listingOf(record)?.pill ?? ''} />,
  },
  {
    title: '视频',
    width: 144,
    cell: (record) =>
      hasVideo(record) ? (
        <Button icon="circle-play" label="播放认证视频" onPress={() => play(record)} />
      ) : (
        <Line tone="muted">未上传视频</Line>
      ),
  },
  {
    title: '动作',
    width: 168,
    cell: ({ actions }) => (
      <Inline>
        {safeArray(actions).map((key, at) => (
          <Tag key={at} text={actionLabel(key)} tone="neutral" />
        ))}
      </Inline>
    ),
  },
  { title: '记录', width: 144, main: true, cell: submissionLine },
]

/** The re-check videos that wait for a person, and those that were decided. */
export function LivenessPanel() {
  const query = useScreenQuery(recheckReviews)
  const list = useWholeList(query, listedUnder, { tab: 'pending' as ReviewTab })
  const playing = useOpened<LivenessReviewRecord>()
  const rejecting = useOpened<LivenessReviewRecord>()
  const approve = useRowAction(query, ({ id }: LivenessReviewRecord) => approveRecheck(id), {
    done: { title: '审核通过', text: '护理员接单资格已恢复' },
    failed: '审核未完成',
  })
  const reject = useAction(rejectRecheck, {
    done: { title: '已驳回', text: '已通知护理员重新完成活体采集' },
    failed: '驳回未完成',
    onDone: rejecting.close,
  })
  const isWaiting = list.filters.tab === 'pending'

  function verdicts(record: LivenessReviewRecord, yes: Pick<Action, 'label' | 'kind'>): Action[] {
    if (deriveState(record) !== 'pending') return []
    const busy = { busy: approve.isBusy || reject.isBusy, busyLabel: '处理中…' }
    const decide = (step: () => unknown) => () => {
      playing.close()
      step()
    }
    return [
      { ...busy, label: '驳回', kind: 'danger', onPress: decide(() => rejecting.open(record)) },
      { ...busy, ...yes, onPress: decide(() => approve.run(record)) },
    ]
  }

  const { item: rejected } = rejecting
  return (
    <>
      <FilterBar>
        <Chips
          label="状态"
          choices={[
            { key: 'pending', label: tabLabel('待审核', Number(query.data?.pendingTotal)) },
            {
              key: 'reviewed',
              label: tabLabel('已审核', listedUnder(query.data, { tab: 'reviewed' }).length),
            },
          ]}
          {...list.filter('tab')}
        />
      </FilterBar>
      <Notice>
        护理员在完成指定单量后必须进行活体复检（实时画面采集：上下点头 / 左右摇头 / 眨眼 /
        张嘴），机检通过后进入人工审核；审核通过前将无法接单。
      </Notice>
      <Table
        label="活体复检"
        list={list}
        columns={columnsOf(playing.open)}
        empty={isWaiting ? '暂无待审核的活体复检' : '暂无已审核记录'}
        actionsWidth={196}
        actions={isWaiting ? (record) => verdicts(record, { label: '通过' }) : undefined}
      />
      {playing.item && (
        <VideoDialog
          record={playing.item}
          actions={verdicts(playing.item, { label: '审核通过', kind: 'primary' })}
          onClose={playing.close}
        />
      )}
      {rejected && (
        <RejectDialog
          title="驳回活体复检"
          about="驳回理由将通知护理员重新完成实时采集"
          placeholder="如：画面模糊 / 动作不完整 / 与证件照不符"
          missing={['请填写驳回理由', '驳回理由将通知护理员重新采集']}
          busy={reject.isBusy}
          busyLabel="处理中…"
          onReject={(reason) => reject.run({ id: rejected.id, reason })}
          onClose={rejecting.close}
        />
      )}
    </>
  )
}

type VideoProps = { record: LivenessReviewRecord; actions: Action[]; onClose: () => void }

function VideoDialog({ record, ...dialog }: VideoProps) {
  const lines = [
    `动作指令：${safeArray(record.actions).map(actionLabel).join(' → ') || '-'}`,
    `提交时间：${fmtDateTime(record.updated_at)}`,
    record.machine_reason && `机检未通过：${record.machine_reason}`,
  ]
  return (
    <Dialog title={`活体复检视频 · ${record.caregiver_name ?? ''}`} {...dialog}>
      <VideoPlayer uri={record.videoUrl} missing="视频已失效或已清理" width={294} height={392} />
      <Line>{lines.filter(Boolean).join('\n')}</Line>
    </Dialog>
  )
}
