import { useState } from 'react'
import {
  type Action,
  Button,
  CardGrid,
  Figures,
  Inline,
  Line,
  Meter,
  useList,
  useOpened,
} from '@/console/kit'
import { Tag } from '@/core/ui/status-pill'
import { dashboard, progressFile } from './monitor-requests'
import { countersOf, isExam, rateOf, targetOf, windowOf } from './monitor-rules'
import type { StudyTaskProgress } from './monitor-types'
import { CertificatesWindow, MembersWindow } from './monitor-windows'
import { useDownload } from './use-download'
import { useTaskActions } from './use-task-actions'

/** How far each task has come, and what staff can do about it. */
export function MonitorPanel() {
  const list = useList(dashboard, {})
  const members = useOpened<StudyTaskProgress>()
  const [showsCerts, setShowsCerts] = useState(false)
  const { remind, freeze, unfreeze, issueCert, isBusy } = useTaskActions()
  const download = useDownload(progressFile)

  const actionsOf = (task: StudyTaskProgress): Action[] => [
    { label: '明细', onPress: () => members.open(task) },
    { label: '导出', busy: download.input === task, onPress: () => download.run(task) },
    { label: '催办', onPress: () => remind.run(task) },
    ...(isExam(task) ? [{ label: '发证', onPress: () => issueCert.run(task) }] : []),
    { label: '冻结', kind: 'danger', onPress: () => freeze.run(task) },
    { label: '解冻', onPress: () => unfreeze.run(task) },
  ]

  return (
    <>
      <Inline apart>
        <Line tone="muted">按任务维度查看学习与考试完成情况，支持催办、发证、冻结与导出。</Line>
        <Button label="合格证" icon="certificate" onPress={() => setShowsCerts(true)} />
      </Inline>
      <CardGrid
        label="学习任务"
        list={list}
        least={420}
        card={(task) => <TaskCard task={task} />}
        actions={(task) => actionsOf(task).map((action) => ({ ...action, disabled: isBusy }))}
        empty="暂无学习任务，请先在「任务管理」创建并下发任务"
        emptyIcon="chart-line"
      />
      {members.item && <MembersWindow task={members.item} onClose={members.close} />}
      {showsCerts && <CertificatesWindow onClose={() => setShowsCerts(false)} />}
    </>
  )
}

function TaskCard({ task }: { task: StudyTaskProgress }) {
  const rate = rateOf(task)
  return (
    <>
      <Line strong>{task.title}</Line>
      <Inline>
        {isExam(task) ? <Tag text="考试" tone="warning" /> : <Tag text="学习" tone="info" />}
        <Line tone="muted">{targetOf(task)}</Line>
      </Inline>
      <Line quiet>{windowOf(task)}</Line>
      <Figures figures={countersOf(task)} />
      <Inline apart>
        <Line quiet>{rate.label}</Line>
        <Line strong>{rate.text}</Line>
      </Inline>
      <Meter percent={rate.fill} />
    </>
  )
}
