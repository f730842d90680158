import { type Column, Inline, Line, Table, Toggle, useOpened, useWholeList } from '@/console/kit'
import { useAction } from '@/core/query/use-action'
import { useScreenQuery } from '@/core/query/use-screen-query'
import { Tag } from '@/core/ui/status-pill'
import { deleteFaq, type FaqDraft, faqEntries, saveFaq } from '../assistant-requests'
import type { AiFaqEntry } from '../assistant-types'
import { FAQ_AUDIENCES, FaqDialog, newFaq } from './faq-dialog'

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

export function FaqTab() {
  const list = useWholeList(useScreenQuery(faqEntries), (entries) => entries)
  const editor = useOpened<FaqDraft>()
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
            {
              label: '新增 FAQ',
              kind: 'primary',
              icon: 'plus',
              disabled: !list.all,
              onPress: () => editor.open(newFaq(list.all ?? [])),
            },
          ],
        }}
        columns={COLUMNS}
        actions={(entry) => [
          { label: '编辑', onPress: () => editor.open(entry) },
          { label: '删除', kind: 'danger', onPress: () => remove.run(entry) },
        ]}
        empty="暂无 FAQ"
      />
      {editor.item && <FaqDialog entry={editor.item} onClose={editor.close} />}
    </>
  )
}

function EnabledSwitch({ entry }: { entry: AiFaqEntry }) {
  const save = useAction(saveFaq, { failed: '更新失败' })
  return (
    <Toggle
      label={`启用 ${entry.question}`}
      value={!!entry.enabled}
      onChange={(enabled) => save.run({ ...entry, enabled })}
    />
  )
}
