import {
  Button,
  type Column,
  Drawer,
  Inline,
  Line,
  Meter,
  Table,
  useOpened,
  useWholeList,
} from '@/console/kit'
import { useAction } from '@/core/query/use-action'
import { useScreenQuery } from '@/core/query/use-screen-query'
import type { StatusEntry } from '@/core/status/status'
import { StatusPill, Tag } from '@/core/ui/status-pill'
import { deleteTask, saveTask, studyTasks, taskRecords } from '../academy-requests'
import type { StudyTask, StudyTaskRecord } from '../academy-types'
import { TaskEditor } from './task-editor'
import { assignLine, percentDone, targetLabel, taskBody, taskForm, windowLine } from './task-rules'

const ON = { text: '启用中', tone: 'success' } as const
const OFF = { text: '已停用', tone: 'neutral' } as const

const COLUMNS: Column<StudyTask>[] = [
  {
    title: '任务',
    width: 240,
    main: true,
    cell: (task) => (
      <>
        <Line strong>{task.title}</Line>
        <Inline>
          {task.target_type === 'course' ? (
            <Tag text="课程" tone="brand" />
          ) : (
            <Tag text="试卷" tone="warning" />
          )}
          <Line quiet>{targetLabel(task)}</Line>
        </Inline>
      </>
    ),
  },
  {
    title: '指派与时间',
    width: 360,
    cell(task) {
      const percent = percentDone(task)
      return (
        <>
          <Line>{assignLine(task)}</Line>
          {percent !== undefined && <Meter percent={percent} />}
          <Line quiet>{windowLine(task)}</Line>
        </>
      )
    },
  },
  { title: '状态', width: 96, cell: (task) => <StatusPill status={task.is_active ? ON : OFF} /> },
]

export function TaskPanel() {
  const list = useWholeList(useScreenQuery(studyTasks), (all) => all)
  const editor = useOpened<{ id?: number }>()
  const detail = useOpened<StudyTask>()
  const toggleActive = useAction(
    (task: StudyTask) =>
      saveTask(task.id, { ...taskBody(taskForm(task)), is_active: !task.is_active }, task.version),
    { failed: { title: '操作失败', otherwise: '请稍后重试' } },
  )
  const remove = useAction(({ id }: StudyTask) => deleteTask(id), {
    confirm: ({ title }) => ({
      title: '删除任务',
      text: `确定删除「${title}」吗？删除后相关学习记录将一并清除。`,
      yes: '删除',
      danger: true,
    }),
    failed: { title: '删除失败', otherwise: '请稍后重试' },
  })
  return (
    <>
      <Inline apart>
        <Line tone="muted">
          {list.all ? `学习任务共 ${list.total} 个，` : ''}可绑定课程或试卷并指派给目标护工
        </Line>
        <Button kind="primary" icon="plus" label="新建任务" onPress={() => editor.open({})} />
      </Inline>
      <Table
        label="学习任务"
        list={list}
        columns={COLUMNS}
        empty="暂无学习任务"
        actionsWidth={232}
        actions={(task) => [
          { label: '详情', onPress: () => detail.open(task) },
          !task.is_locked && {
            label: task.is_active ? '停用' : '启用',
            disabled: toggleActive.isBusy,
            onPress: () => toggleActive.run(task),
          },
          !task.is_locked && { label: '编辑', onPress: () => editor.open({ id: task.id }) },
          !task.is_locked && { label: '删除', kind: 'danger', onPress: () => remove.run(task) },
        ]}
      />
      {editor.item && <TaskEditor {...editor.item} onClose={editor.close} />}
      {detail.item && <TaskRecords task={detail.item} onClose={detail.close} />}
    </>
  )
}

const WAITING = { text: '待开始', tone: 'neutral' } as const
const RECORD_STATUS: Record<string, StatusEntry> = {
  in_progress: { text: '进行中', tone: 'info' },
  completed: { text: '已完成', tone: 'success' },
}

const RECORD_COLUMNS: Column<StudyTaskRecord>[] = [
  {
    title: '护工',
    width: 280,
    main: true,
    cell: ({ caregiver_name, caregiver_phone, city_name, current_level }) => (
      <>
        <Line strong>{caregiver_name || '未实名护工'}</Line>
        <Line quiet>
          {[caregiver_phone, city_name, current_level && `职级 ${current_level}`]
            .filter(Boolean)
            .join(' ｜ ')}
        </Line>
      </>
    ),
  },
  {
    title: '状态',
    width: 96,
    cell: ({ status }) => <StatusPill status={RECORD_STATUS[status] ?? WAITING} />,
  },
]

function TaskRecords({ task, onClose }: { task: StudyTask; onClose: () => void }) {
  const list = useWholeList(useScreenQuery(taskRecords(task.id)), (all) => all)
  return (
    <Drawer title={task.title} onClose={onClose}>
      <Line tone="muted">
        {`目标 ${task.total_records ?? task.target_count} 人 ｜ 已完成 ${task.completed_count ?? 0} 人`}
      </Line>
      <Table
        label="学习记录"
        list={list}
        columns={RECORD_COLUMNS}
        loading="加载中..."
        empty="暂无学习记录"
      />
    </Drawer>
  )
}
