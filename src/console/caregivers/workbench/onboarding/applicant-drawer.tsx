import { useState } from 'react'
import { View } from 'react-native'
import {
  Drawer,
  Field,
  FormDialog,
  Inline,
  Line,
  Loaded,
  Notice,
  RejectDialog,
} from '@/console/kit'
import { useInspect } from '@/console/shell'
import { showAlert } from '@/core/dialogs/dialog-bus'
import { useForm } from '@/core/form/use-form'
import { fmtDateTime } from '@/core/format/format'
import { useAction } from '@/core/query/use-action'
import { useScreenQuery } from '@/core/query/use-screen-query'
import { StatusPill } from '@/core/ui/status-pill'
import { Text } from '@/core/ui/text'
import { actOnAccount } from '../../account/account-requests'
import { BAN_TAKES_BACK } from '../../account/use-account-action'
import { applicantDetail, reopenReview, reviewCaregiver } from '../workbench-requests'
import type { Verdict } from '../workbench-types'
import { IdNumber, ReviewPapers } from './review-papers'
import { banDaysOf, failedBadge, passedBadge, unfinishedOf } from './review-rules'

const DECIDED = {
  approved: {
    badge: passedBadge('已通过'),
    text: '该记录已通过，暂不能直接再次审核，如确需复审可点下方「重新审核」重新打开。',
  },
  rejected: {
    badge: failedBadge('已驳回'),
    text: '该记录已驳回，暂不能直接审核，可点下方「重新审核」回到待审核状态后继续处理。',
  },
}

type Props = { id: number; onClose: () => void }

/** One caregiver's papers, and all that can be decided about them. */
export function ApplicantDrawer({ id, onClose }: Props) {
  const detail = useScreenQuery(applicantDetail(id))
  const { isReadonly } = useInspect()
  const [asking, setAsking] = useState<'reject' | 'ban'>()
  const stopAsking = () => setAsking(undefined)
  const decide = useAction((verdict: Verdict) => reviewCaregiver(detail.data ?? { id }, verdict), {
    done: (_, { approve }) => ({
      title: '操作成功',
      text: approve ? '护理员资质审核已通过' : '已驳回并通知护理员修改资料',
    }),
    failed: '操作失败',
    onDone: onClose,
  })
  const reopen = useAction(() => reopenReview(id), {
    done: { title: '已重新打开审核', text: '该记录已回到待审核状态，可继续审核通过或驳回。' },
    failed: '操作失败',
  })
  const unban = useAction(() => actOnAccount(id, { action: 'unban' }), {
    done: { title: '解封成功', text: '该账号已恢复使用' },
    failed: '解封失败',
  })

  const { status, banned_until, ban_reason, name, phone } = detail.data ?? {}
  const who = `${name || '未填写姓名'}（${phone || '-'}）`
  const mayAct = detail.data !== undefined && !isReadonly
  const decided = status === 'approved' || status === 'rejected' ? DECIDED[status] : undefined
  const mayDecide = mayAct && (status === 'pending' || status === 'pending_review')
  const unfinished = mayDecide ? unfinishedOf(detail.data ?? {}) : []
  const isBanned = mayAct && !!banned_until

  return (
    <Drawer
      title="三重认证资料审阅"
      // The applicant's name stays in sight down to the last certificate.
      beside={
        detail.data && (
          <Text selectable className="pl-2 text-lead font-semibold text-brand">
            {who}
          </Text>
        )
      }
      size="large"
      onClose={onClose}
      foot={
        (unfinished.length > 0 || isBanned) && (
          <>
            {unfinished.length > 0 && (
              <Notice tone="warning">
                以下子项尚未完成，点「审核通过」仅归档资质、不会自动放行，请先分别处理：
                {unfinished.map((item) => `\n· ${item}`).join('')}
              </Notice>
            )}
            {isBanned && (
              <Notice
                tone="danger"
                action={{ label: '立即解封', busy: unban.isBusy, onPress: unban.run }}
              >
                已封禁至 {fmtDateTime(banned_until)}
                {ban_reason ? `，原因：${ban_reason}` : null}
              </Notice>
            )}
          </>
        )
      }
      actions={[
        mayAct &&
          !isBanned && {
            label: '封禁账号（可选 1~365 天）',
            kind: 'danger',
            onPress: () => setAsking('ban'),
          },
        mayAct &&
          decided && {
            label: '重新审核（回到待审核态）',
            busy: reopen.isBusy,
            onPress: reopen.run,
          },
        mayDecide && {
          label: '驳回（必填原因）',
          disabled: decide.isBusy,
          onPress: () => setAsking('reject'),
        },
        mayDecide && {
          label: '审核通过（准予上岗）',
          kind: 'primary',
          busy: decide.input?.approve,
          onPress: () => decide.run({ approve: true }),
        },
      ]}
    >
      <Loaded query={detail}>
        {(caregiver) => (
          <>
            <View className="gap-1">
              {decided && (
                <Inline>
                  <StatusPill status={decided.badge} />
                  <Line tone="muted">{decided.text}</Line>
                </Inline>
              )}
              <IdNumber key={detail.dataUpdatedAt} caregiver={caregiver} />
            </View>
            <ReviewPapers caregiver={caregiver} exams={caregiver.exams} />
          </>
        )}
      </Loaded>
      {asking === 'reject' && (
        <RejectDialog
          title="填写驳回原因"
          about={who}
          placeholder="如：身份证照片模糊无法核验 / 证书已过期"
          missing={['提示', '驳回必须填写原因']}
          busy={decide.isBusy}
          onReject={(reason) => decide.run({ approve: false, reason })}
          onClose={stopAsking}
        />
      )}
      {asking === 'ban' && <BanDialog id={id} who={who} onClose={stopAsking} />}
    </Drawer>
  )
}

function BanDialog({ id, who, onClose }: Props & { who: string }) {
  const form = useForm({ days: '7', reason: '' })
  const ban = useAction(
    (body: { days: number; reason: string }) => actOnAccount(id, { action: 'ban', ...body }),
    {
      done: (_, { days }) => ({ title: '封禁成功', text: `该账号已被封禁 ${days} 天` }),
      failed: '封禁失败',
      onDone: onClose,
    },
  )

  function handleBan() {
    const days = banDaysOf(form.values.days)
    const reason = form.values.reason.trim()
    if (!days) return showAlert('请输入有效的封禁天数')
    return reason ? ban.run({ days, reason }) : showAlert('请填写封禁原因')
  }

  return (
    <FormDialog
      title="封禁账号"
      form={form}
      submit={{ label: '确认封禁', kind: 'destructive', busy: ban.isBusy, onPress: handleBan }}
      onClose={onClose}
    >
      <Line tone="muted">{who}</Line>
      <Notice>{BAN_TAKES_BACK}</Notice>
      <Field label="封禁天数" inputMode="numeric" placeholder="例如：7" {...form.text('days')} />
      <Field
        multiline
        label="封禁原因"
        placeholder="请填写封禁原因，将同步给护理员"
        {...form.text('reason')}
      />
    </FormDialog>
  )
}
