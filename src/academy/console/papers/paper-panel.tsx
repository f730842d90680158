import { View } from 'react-native'
import {
  ALL,
  Button,
  Chips,
  type Column,
  Drawer,
  FailureNotice,
  FilterBar,
  Inline,
  Line,
  Loading,
  SearchField,
  Table,
  useList,
  useOpened,
} from '@/console/kit'
import { useMay } from '@/console/shell'
import { AUTHORS } from '@/console/shell/rights'
import { useAction } from '@/core/query/use-action'
import { useScreenQuery } from '@/core/query/use-screen-query'
import { Tag } from '@/core/ui/status-pill'
import { deletePaper, examPapers, paperPreview } from '../academy-requests'
import type { ExamPaper } from '../academy-types'
import { difficultyLabel } from '../difficulty'
import { OptionLines } from '../questions/option-lines'
import { typeLabel } from '../questions/question-rules'
import { PaperEditor } from './paper-editor'
import { modeOf, PAPER_MODES, previewLine, rulesLine, switchesLine } from './paper-rules'

const MODE_FILTERS = [ALL, ...PAPER_MODES.map(({ key, label }) => ({ key, label }))]

const COLUMNS: Column<ExamPaper>[] = [
  {
    title: '试卷',
    width: 300,
    main: true,
    cell: (paper) => (
      <>
        <Inline>
          <Line strong lines={1}>
            {paper.title}
          </Line>
          <Tag text={modeOf(paper).label} tone={modeOf(paper).tone} />
        </Inline>
        {paper.description ? (
          <Line quiet lines={2}>
            {paper.description}
          </Line>
        ) : null}
      </>
    ),
  },
  {
    title: '规则',
    width: 496,
    cell: (paper) => (
      <>
        <Line>{rulesLine(paper)}</Line>
        <Line quiet>{switchesLine(paper)}</Line>
      </>
    ),
  },
]

export function PaperPanel() {
  const mayWrite = useMay()(AUTHORS)
  const list = useList(examPapers, { keyword: '', mode: '' })
  const editor = useOpened<{ id?: number }>()
  const preview = useOpened<ExamPaper>()
  const remove = useAction(({ id }: ExamPaper) => deletePaper(id), {
    confirm: ({ title }) => ({
      title: '删除确认',
      text: `确定删除试卷「${title}」吗？关联的题目勾选将一并清除。`,
      yes: '删除',
      danger: true,
    }),
    failed: { title: '错误', otherwise: '删除失败' },
  })
  return (
    <>
      <FilterBar>
        <SearchField placeholder="搜索试卷标题" {...list.filter('keyword')} />
        <Chips label="组卷方式" choices={MODE_FILTERS} {...list.filter('mode')} />
        <View className="ml-auto">
          {mayWrite && <Button kind="primary" label="+ 新增试卷" onPress={() => editor.open({})} />}
        </View>
      </FilterBar>
      <Table
        label="试卷"
        list={list}
        columns={COLUMNS}
        empty="暂无试卷"
        failure="加载试卷列表失败"
        actionsWidth={184}
        actions={(paper) => [
          { label: '预览', onPress: () => preview.open(paper) },
          mayWrite && { label: '编辑', onPress: () => editor.open({ id: paper.id }) },
          mayWrite && { label: '删除', kind: 'danger', onPress: () => remove.run(paper) },
        ]}
      />
      {editor.item && <PaperEditor {...editor.item} onClose={editor.close} />}
      {preview.item && <PaperPreview row={preview.item} onClose={preview.close} />}
    </>
  )
}

function PaperPreview({ row, onClose }: { row: ExamPaper; onClose: () => void }) {
  const query = useScreenQuery(paperPreview(row.id))
  const paper = query.data ?? row
  return (
    <Drawer title={paper.title || '试卷预览'} onClose={onClose}>
      <Line tone="muted">{previewLine(paper)}</Line>
      <FailureNotice query={query} title="预览失败" />
      {query.isPending && <Loading />}
      {/* The keyboard scrolls only where the focus can go. */}
      <View role="group" aria-label="题目" tabIndex={0} className="gap-4">
        {query.data?.questions?.map((question, at) => (
          <View key={question.id} className="gap-1 rounded-md border border-line p-3">
            <Line strong>{`${at + 1}. ${question.content}`}</Line>
            <Line
              quiet
            >{`${typeLabel(question)}题 · ${difficultyLabel(question.difficulty)}`}</Line>
            <OptionLines question={question} />
          </View>
        ))}
      </View>
    </Drawer>
  )
}
