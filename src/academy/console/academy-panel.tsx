import { useState } from 'react'
import { Tabs } from '@/console/kit'
import { NationwideNote, useMay } from '@/console/shell'
import { AUTHORS } from '@/console/shell/rights'
import type { QuestionImportResult } from './academy-types'
import { CoursePanel } from './courses/course-panel'
import { ExamRecords } from './exam-records'
import { LearningPanel } from './modules/learning-panel'
import { MonitorPanel } from './monitor/monitor-panel'
import { PaperPanel } from './papers/paper-panel'
import { QuestionBank } from './questions/question-bank'
import { ResourcePanel } from './resources/resource-panel'
import { TaskPanel } from './tasks/task-panel'

const TABS = [
  { key: 'questions', label: '题库管理' },
  { key: 'exams', label: '试卷管理' },
  { key: 'records', label: '考试记录' },
  { key: 'learning', label: '学习管理' },
  { key: 'resources', label: '资源库' },
  { key: 'courses', label: '课程管理' },
  { key: 'tasks', label: '任务管理' },
  { key: 'monitor', label: '学习监控' },
] as const

type TabKey = (typeof TABS)[number]['key']

/** What is one city's own; all else is taught in the whole country. */
const BY_CITY: TabKey[] = ['records', 'tasks', 'monitor']

/** The academy, as a tab of the review workbench. It hides nothing in an inspection: the backend refuses. */
export function AcademyPanel({ start = 'questions' }: { start?: TabKey }) {
  const [tab, setTab] = useState<TabKey>(start)
  const [lastImport, setLastImport] = useState<QuestionImportResult>()
  const mayWrite = useMay()(AUTHORS)
  return (
    <Tabs label="考核学堂" tabs={TABS} value={tab} onChange={setTab}>
      {mayWrite && !BY_CITY.includes(tab) && <NationwideNote byCities />}
      {tab === 'questions' && <QuestionBank lastImport={lastImport} onImported={setLastImport} />}
      {tab === 'exams' && <PaperPanel />}
      {tab === 'records' && <ExamRecords />}
      {tab === 'learning' && <LearningPanel />}
      {tab === 'resources' && <ResourcePanel />}
      {tab === 'courses' && <CoursePanel />}
      {tab === 'tasks' && <TaskPanel />}
      {tab === 'monitor' && <MonitorPanel />}
    </Tabs>
  )
}
