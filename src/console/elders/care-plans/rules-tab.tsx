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
  PlainTable,
  retryOf,
  TableCard,
} from '@/console/kit'
import { useInspect } from '@/console/shell'
import type { Form } from '@/core/form/use-form'
import { queryClient } from '@/core/query/query-client'
import { useAction } from '@/core/query/use-action'
import { useScreenQuery } from '@/core/query/use-screen-query'
import { PLAN_LEVEL_LABEL } from '@/domain/care-plans/care-plan'
import { complianceRules, saveRules } from '../elder-requests'
import { editedLevels, type RuleEdits, THRESHOLDS, thresholdOf, thresholdText } from './plan-rules'
import type { LevelRule } from './plan-types'

export function RulesTab({ form }: { form: Form<RuleEdits> }) {
  const { isReadonly } = useInspect()
  const query = useScreenQuery(complianceRules)
  const levels = query.data?.levels ?? {}
  const save = useAction((edits: RuleEdits) => saveRules({ levels: editedLevels(levels, edits) }), {
    done: { title: '已保存', text: '合规规则已更新，即时对新制定/调整的计划生效' },
    failed: { title: '保存失败', otherwise: '网络异常' },
    onDone(saved, sent) {
      queryClient.setQueryData(complianceRules.queryKey, saved)
      if (form.latest() === sent) form.reset()
    },
  })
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
            <PlainTable label="合规规则" rows={rows} columns={columnsOf(form)} />
          </TableCard>
          {isReadonly ? null : (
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

const columnsOf = (form: Form<RuleEdits>): Column<Row>[] => [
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
      const typed = form.values[name]
      return (
        <View className="w-28">
          <Input
            label={`等级 ${rule.id} ${title}`}
            inputMode="decimal"
            value={typed ?? String(rule[field] ?? '')}
            onChangeText={(text) => form.set({ [name]: thresholdText(text) })}
            onBlur={() => typed !== undefined && form.set({ [name]: String(thresholdOf(typed)) })}
          />
        </View>
      )
    },
  })),
]
