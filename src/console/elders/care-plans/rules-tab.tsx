import { View } from 'react-native'
import {
  Button,
  type Column,
  EmptyState,
  FailureNotice,
  Inline,
  Input,
  Line,
  Loading,
  Notice,
  newerNotice,
  PlainTable,
  retryOf,
  TableCard,
} from '@/console/kit'
import { useMayWrite } from '@/console/shell'
import { CARE_RULE_MAKERS } from '@/console/shell/rights'
import type { Form } from '@/core/form/use-form'
import { queryClient } from '@/core/query/query-client'
import type { Loadable } from '@/core/query/query-view'
import { useAction } from '@/core/query/use-action'
import { PLAN_LEVEL_LABEL } from '@/domain/care-plans/care-plan'
import { complianceRules, saveRules } from '../elder-requests'
import { editedLevels, type RulesForm, THRESHOLDS, thresholdOf, thresholdText } from './plan-rules'
import type { CarePlanComplianceRules, LevelRule } from './plan-types'

type Props = { query: Loadable<CarePlanComplianceRules>; form: Form<RulesForm> }

export function RulesTab({ query, form }: Props) {
  const mayChange = useMayWrite()(CARE_RULE_MAKERS)
  const levels = query.data?.levels ?? {}
  const save = useAction(
    (values: RulesForm) => saveRules(editedLevels(levels, values), values.version),
    {
      done: { title: '已保存', text: '合规规则已更新，即时对新制定/调整的计划生效' },
      failed: { title: '保存失败', otherwise: '网络异常' },
      onDone(saved, sent) {
        queryClient.setQueryData(complianceRules.queryKey, saved)
        form.markSaved(sent)
      },
    },
  )
  const rows = Object.entries(levels)
    .map(([id, rule]) => ({ ...rule, id }))
    .sort((a, b) => Number(a.id) - Number(b.id))

  return (
    <>
      <Notice>示例规则，以当地医保政策为准；阈值按失能等级配置，低于阈值将阻止计划提交</Notice>
      {query.data ? (
        <>
          <FailureNotice query={query} />
          <TableCard>
            <PlainTable label="合规规则" rows={rows} columns={columnsOf(form, mayChange)} />
          </TableCard>
          {newerNotice(form)}
          {mayChange && (
            <Inline>
              <Button
                kind="primary"
                label="保存规则"
                busy={save.isBusy}
                onPress={() => save.run(form.latest())}
              />
            </Inline>
          )}
        </>
      ) : query.error ? (
        <EmptyState failed title="规则加载失败，请重试" actions={[retryOf(query)]} />
      ) : (
        <Loading />
      )}
    </>
  )
}

type Row = LevelRule & { id: string }

const columnsOf = (form: Form<RulesForm>, editable: boolean): Column<Row>[] => [
  {
    title: '失能等级',
    width: 180,
    cell: ({ id, label }) => (
      <Line strong>{`等级 ${id} · ${label || PLAN_LEVEL_LABEL[id] || `等级${id}`}`}</Line>
    ),
  },
  ...THRESHOLDS.map(([field, title]) => ({
    title,
    width: 140,
    main: true,
    cell(rule: Row) {
      const name = `${rule.id}.${field}`
      const text = form.values[name] ?? ''
      return (
        <View className="w-28">
          <Input
            label={`等级 ${rule.id} ${title}`}
            inputMode="decimal"
            editable={editable}
            value={text}
            error={form.errors[name]}
            onChangeText={(typed) => form.set({ [name]: thresholdText(typed) })}
            onBlur={() => form.isTouched && form.set({ [name]: String(thresholdOf(text)) })}
          />
        </View>
      )
    },
  })),
]
