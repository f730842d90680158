import { useQueryClient } from '@tanstack/react-query'
import { Button, Chips, ChipsField, Inline, Line, Loaded, Section } from '@/console/kit'
import { useMay } from '@/console/shell'
import { WITHDRAW_RULE_MAKERS } from '@/console/shell/rights'
import { useLeaveQuestion } from '@/core/form/unsaved-input'
import { inDialog, useForm } from '@/core/form/use-form'
import { useAction } from '@/core/query/use-action'
import { useScreenQuery } from '@/core/query/use-screen-query'
import { useBlockIfReadonly } from '../use-block-if-readonly'
import { cleanRule, type DayRule, MOST_MONTHLY_DAYS, ruleErrors } from './day-rule'
import { saveWithdrawRule, withdrawRule } from './withdrawal-requests'

const MODES = [
  { key: 'anytime', label: '随时可提' },
  { key: 'weekly', label: '每周固定日期' },
  { key: 'monthly_days', label: '按月固定日期' },
] as const

const WEEKDAYS = [...'一二三四五六日'].map((name, at) => ({ key: at + 1, label: `周${name}` }))

const monthDays = (chosen: number[]) =>
  Array.from({ length: 28 }, (_, at) => ({
    key: at + 1,
    label: `${at + 1}号`,
    disabled: chosen.length >= MOST_MONTHLY_DAYS && !chosen.includes(at + 1),
  }))

const wordsOf = ({ mode, days }: DayRule) =>
  [
    MODES.find(({ key }) => key === mode)?.label,
    ...days.map((day) => (mode === 'weekly' ? WEEKDAYS[day - 1]?.label : `${day}号`)),
  ].join(' ')

export function DayRuleCard() {
  const mayChange = useMay()(WITHDRAW_RULE_MAKERS)
  const query = useScreenQuery(withdrawRule)
  return (
    <Section title="提现规则" note="规则仅约束护理端提现申请入口，不影响已提交申请的审核与打款。">
      <Loaded query={query} loading={null}>
        {(rule) => (mayChange ? <DayRuleForm stored={rule} /> : <Line>{wordsOf(rule)}</Line>)}
      </Loaded>
    </Section>
  )
}

function DayRuleForm({ stored }: { stored: DayRule }) {
  const blockIfReadonly = useBlockIfReadonly()
  const cache = useQueryClient()
  const form = useForm(stored, ruleErrors)
  useLeaveQuestion(form.isChanged, '提现规则尚未保存')
  const save = useAction((rule: DayRule) => saveWithdrawRule(cleanRule(rule)), {
    reload: false,
    done: { title: '成功', text: '提现日期规则已保存' },
    failed: { title: '保存失败', otherwise: '请稍后重试' },
    onDone(rule) {
      cache.setQueryData(withdrawRule.queryKey, rule)
      form.reset()
    },
  })
  const { mode, days } = form.values
  return (
    <>
      <Inline apart>
        <Chips label="提现日" choices={MODES} {...form.choice('mode')} />
        <Button
          label="保存规则"
          busyLabel="保存中…"
          busy={save.isBusy}
          onPress={() => blockIfReadonly() || form.submit(save.run, inDialog)}
        />
      </Inline>
      {mode === 'weekly' && (
        <ChipsField
          label="可提现星期（每周固定，1=周一 … 7=周日，可多选）"
          choices={WEEKDAYS}
          {...form.choice('days')}
        />
      )}
      {mode === 'monthly_days' && (
        <ChipsField
          label="可提现日期（每月，最多选 5 个，1-28 号）"
          choices={monthDays(days)}
          {...form.choice('days')}
        />
      )}
    </>
  )
}
