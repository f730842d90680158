import {
  ChoiceField,
  type Column,
  Field,
  FormDialog,
  Inline,
  Line,
  SwitchRow,
  Table,
  Toggle,
  useEditedRow,
  useOpened,
  useWholeList,
} from '@/console/kit'
import { useMay } from '@/console/shell'
import { ASSISTANT_TRAINERS } from '@/console/shell/rights'
import { inDialog, useForm } from '@/core/form/use-form'
import { useAction } from '@/core/query/use-action'
import { useScreenQuery } from '@/core/query/use-screen-query'
import { Tag } from '@/core/ui/status-pill'
import { deleteFaq, type FaqDraft, faqEntries, saveFaq } from '../assistant-requests'
import type { AiFaqEntry } from '../assistant-types'

const FAQ_AUDIENCES = [
  { key: 'family', label: '家属端' },
  { key: 'caregiver', label: '护理端' },
  { key: 'both', label: '两端通用' },
]

const COLUMNS: Column<AiFaqEntry>[] = [
  { title: '问题', width: 240, cell: ({ question }) => <Line strong>{question}</Line> },
  { title: '答案', width: 320, main: true, cell: ({ answer }) => <Line lines={3}>{answer}</Line> },
  {
    title: '适用端',
    width: 110,
    cell: ({ audience }) => {
      const text = FAQ_AUDIENCES.find(({ key }) => key === audience)?.label
      return (
        text && (
          <Inline>
            <Tag text={text} tone="info" />
          </Inline>
        )
      )
    },
  },
  { title: '启用', width: 80, cell: (entry) => <EnabledSwitch entry={entry} /> },
]

function newEntry(entries: AiFaqEntry[]): FaqDraft {
  const sort = entries.length ? Math.max(...entries.map((one) => Number(one.sort) || 0)) + 1 : 1
  return { question: '', answer: '', audience: 'both', enabled: true, sort }
}

export function FaqTab() {
  const list = useWholeList(useScreenQuery(faqEntries), (entries) => entries)
  const editor = useOpened<FaqDraft>()
  const mayTrain = useMay()(ASSISTANT_TRAINERS)
  const remove = useAction(deleteFaq, {
    confirm: ({ question }) => ({
      title: '确认删除',
      text: `确定删除 FAQ「${question}」？删除后两端客服即时不再收录。`,
      yes: '删除',
      danger: true,
    }),
    failed: '删除失败',
    perInput: true,
  })
  return (
    <>
      <Table
        label="FAQ"
        list={list}
        heading={{
          title: 'FAQ 已接入两端智能客服知识检索（3 秒内生效）',
          note: '家属端 / 护理端按「适用端」分别检索；命中后作为参考资料注入，回答以平台真实规则为准。答案与问题入库前已做 XSS 过滤。',
          actions: [
            mayTrain && {
              label: '新增 FAQ',
              kind: 'primary',
              icon: 'plus',
              disabled: !list.all,
              onPress: () => editor.open(newEntry(list.all ?? [])),
            },
          ],
        }}
        columns={COLUMNS}
        actions={
          mayTrain
            ? (entry) => [
                { label: '编辑', onPress: () => editor.open(entry) },
                { label: '删除', kind: 'danger', onPress: () => remove.run(entry) },
              ]
            : undefined
        }
        empty="暂无 FAQ"
      />
      {editor.item && <FaqFormModal entry={editor.item} onClose={editor.close} />}
    </>
  )
}

function EnabledSwitch({ entry }: { entry: AiFaqEntry }) {
  const save = useAction(saveFaq, { failed: '更新失败' })
  const mayTrain = useMay()(ASSISTANT_TRAINERS)
  return (
    <Toggle
      label={`启用 ${entry.question}`}
      value={!!entry.enabled}
      disabled={!mayTrain}
      onChange={(enabled) => save.run({ ...entry, enabled })}
    />
  )
}

const faqErrors = ({ question, answer }: FaqDraft) => ({
  question: question.trim() ? undefined : '问题不能为空',
  answer: answer.trim() ? undefined : '答案不能为空',
})

function FaqFormModal({ entry, onClose }: { entry: FaqDraft; onClose: () => void }) {
  const stored = useEditedRow(faqEntries, entry.id)
  const shown = stored.data ?? entry
  const form = useForm<FaqDraft>(
    {
      ...shown,
      question: shown.question ?? '',
      answer: shown.answer ?? '',
      audience: shown.audience || 'both',
      enabled: !!shown.enabled,
    },
    faqErrors,
  )
  const save = useAction(
    (faq: FaqDraft) =>
      saveFaq({ ...faq, question: faq.question.trim(), answer: faq.answer.trim() }),
    {
      done: { title: '已保存', text: 'FAQ 已在两端智能客服即时生效（无需发版）。' },
      failed: '保存失败',
      onDone: onClose,
    },
  )
  return (
    <FormDialog
      title={entry.id === undefined ? '新增 FAQ' : '编辑 FAQ'}
      size="medium"
      form={form}
      query={stored}
      onClose={onClose}
      submit={{
        label: '保存',
        busyLabel: '保存中…',
        busy: save.isBusy,
        onPress: () => form.submit(save.run, inDialog),
      }}
    >
      <Field label="问题" placeholder="如：商品多久能发货" autoFocus {...form.text('question')} />
      <Field
        label="答案"
        placeholder="从平台真实规则取材作答，不要编造价格与承诺"
        multiline
        numberOfLines={6}
        {...form.text('answer')}
      />
      <ChoiceField label="适用端" choices={FAQ_AUDIENCES} {...form.choice('audience')} />
      <SwitchRow label="启用（关闭后两端客服不再收录此条）" {...form.choice('enabled')} />
    </FormDialog>
  )
}
