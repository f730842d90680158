import { useState } from 'react'
import {
  digitsOf,
  Field,
  FormDialog,
  Lane,
  Lanes,
  Line,
  Loaded,
  NumberField,
  Table,
  useSelection,
  useWholeList,
} from '@/console/kit'
import { showAlert } from '@/core/dialogs/dialog-bus'
import { useForm } from '@/core/form/use-form'
import { useAction } from '@/core/query/use-action'
import { useScreenQuery } from '@/core/query/use-screen-query'
import {
  cancelRecheckTask,
  dispatchRechecks,
  recheckCandidates,
  recheckRules,
  recheckTasks,
} from './recheck-requests'
import { RulesCards } from './rules-cards'
import { CANDIDATE_COLUMNS, isFree, TASK_COLUMNS } from './task-columns'
import { useRulesDraft } from './use-rules-draft'

const PAGED = { pageSize: 10 }

/** When re-checks fall due by themselves, and those that staff ask for. */
export function LivenessDispatchPanel() {
  const rules = useScreenQuery(recheckRules)
  const draft = useRulesDraft(rules.data)
  const candidates = useWholeList(useScreenQuery(recheckCandidates), (all) => all, {}, PAGED)
  const tasks = useWholeList(useScreenQuery(recheckTasks), (all) => all, {}, PAGED)
  const selection = useSelection(candidates.all, isFree)
  const caregiverIds = selection.rows.map(({ id }) => id)
  const [isAsking, setAsking] = useState(false)
  const [hours, setHours] = useState('24')

  const dispatch = useAction(dispatchRechecks, {
    done: ({ dispatched, skipped }) => ({
      title: '派发成功',
      text: `已通知 ${dispatched} 名护理员${skipped ? `，${skipped} 名已有待处理任务` : ''}`,
    }),
    failed: '派发失败',
    onDone() {
      setAsking(false)
      selection.clear()
    },
  })
  const cancelTask = useAction(cancelRecheckTask, {
    done: { title: '已取消', text: '已取消该派发任务并通知护理员' },
    failed: '操作失败',
  })
  const isBusy = draft.isBusy || dispatch.isBusy || cancelTask.isBusy

  function confirmDispatch(reason: string) {
    if (caregiverIds.length === 0) return showAlert('请先勾选护理员')
    if (!reason) return showAlert('请填写派发理由', '派发理由将展示给护理员')
    return dispatch.run({ caregiverIds, reason, deadlineHours: Number(hours) || 24 })
  }

  return (
    <>
      <Loaded query={rules}>
        {(stored) => <RulesCards rules={draft.rules ?? stored} draft={draft} isBusy={isBusy} />}
      </Loaded>
      <Lanes>
        <Lane width={460}>
          <Table
            label="可派发的护理员"
            heading={{
              title: '主动派发认证任务',
              note: '勾选护理员后批量派发，逾期未完成将无法接单',
              actions: [
                caregiverIds.length > 0 && {
                  label: `派发给 ${caregiverIds.length} 人`,
                  kind: 'primary',
                  disabled: isBusy,
                  onPress: () => setAsking(true),
                },
              ],
            }}
            list={candidates}
            columns={CANDIDATE_COLUMNS}
            selection={selection}
            onRowPress={(one) => isFree(one) && selection.toggle(one)}
            empty="暂无可派发的护理员"
          />
        </Lane>
        <Lane width={460}>
          <Table
            label="派发记录"
            heading={{ title: '派发记录' }}
            list={tasks}
            columns={TASK_COLUMNS}
            empty="暂无派发记录"
            actionsWidth={88}
            actions={({ id, status }) => [
              status === 'pending' && {
                label: '取消任务',
                kind: 'danger',
                disabled: isBusy,
                onPress: () => cancelTask.run(id),
              },
            ]}
          />
        </Lane>
      </Lanes>
      {isAsking && (
        <DispatchDialog
          count={caregiverIds.length}
          hours={hours}
          onHours={setHours}
          busy={dispatch.isBusy}
          onSubmit={confirmDispatch}
          onClose={() => setAsking(false)}
        />
      )}
    </>
  )
}

type DialogProps = {
  count: number
  /** How long a task may take. It outlives the dialog: the next task has the same time limit. */
  hours: string
  onHours: (hours: string) => void
  busy: boolean
  onSubmit: (reason: string) => void
  onClose: () => void
}

function DispatchDialog({ count, hours, onHours, busy, onSubmit, onClose }: DialogProps) {
  const form = useForm({ reason: '' })
  return (
    <FormDialog
      title="派发活体认证任务"
      form={form}
      submit={{ label: '确认派发', busy, onPress: () => onSubmit(form.values.reason.trim()) }}
      onClose={onClose}
    >
      <Line tone="muted">将通知 {count} 名护理员在限定时间内完成实时活体采集</Line>
      <Field
        autoFocus
        multiline
        label="派发理由（护理员可见）"
        placeholder="如：例行周期复检 / 服务安全抽查"
        {...form.text('reason')}
      />
      <NumberField
        label="完成时限（小时）"
        inputMode="numeric"
        value={hours}
        onChangeText={(text) => onHours(digitsOf(text))}
      />
    </FormDialog>
  )
}
