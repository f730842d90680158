import { useState } from 'react'

import { asFilter, ConsolePage, Lane, Lanes, Tabs, useOpened } from '@/console/kit'
import { NationwideNote, useMayWrite } from '@/console/shell'
import { QUALIFICATION_KEEPERS } from '@/console/shell/rights'
import { asId, asOneOf } from '@/core/router/params'
import { useSafeSearchParams } from '@/core/router/safe-router'

import { AlertsTab, RecordingsTab } from './alerts/alert-tabs'
import { CertReviewPanel } from './cert-review-panel'
import { ComplaintsTab } from './complaints/complaints-tab'
import { useKeptFilters } from './list-filters'
import { MedicalQualityPanel } from './medical-quality-panel'
import type { EvidenceSource } from './quality-requests'
import { QualityParamsPanel, RulesPanel } from './rules/rules-panels'
import { WorkerCertRulesPanel } from './rules/worker-cert-rules-panel'

const QC_TABS = [
  { key: 'alerts', label: '质控告警' },
  { key: 'recordings', label: '录音' },
  { key: 'complaints', label: '投诉' },
  { key: 'certs', label: '资质审核' },
  { key: 'rules', label: '规则配置' },
  { key: 'medical', label: '医疗护理质控' },
] as const

/** A tile of the cockpit opens what it counts, a message its alert or complaint. */
const PARAMS = {
  tab: asOneOf('alerts', 'complaints'),
  status: asFilter,
  alert: asId,
  complaint: asId,
}

export function AdminQuality() {
  const { tab: linked = 'alerts', status, alert, complaint } = useSafeSearchParams(PARAMS)
  const [tab, setTab] = useState<(typeof QC_TABS)[number]['key']>(linked)
  const kept = useKeptFilters({ alertStatus: status })
  const openedAlert = useOpened<EvidenceSource>(
    alert === undefined ? undefined : { list: 'alerts', id: alert },
  )
  const opened = useOpened(complaint === undefined ? undefined : { id: complaint })
  const isHq = useMayWrite()(QUALIFICATION_KEEPERS)
  return (
    <ConsolePage title="质控中心" subtitle="居家养老服务质量监控">
      <Tabs label="质控中心" tabs={QC_TABS} value={tab} onChange={setTab}>
        {tab === 'alerts' && <AlertsTab kept={kept} opened={openedAlert} />}
        {tab === 'recordings' && <RecordingsTab />}
        {tab === 'complaints' && <ComplaintsTab kept={kept} opened={opened} />}
        {tab === 'certs' && <CertReviewPanel />}
        {tab === 'rules' && <NationwideNote byCities={isHq} />}
        {tab === 'rules' && (
          <Lanes>
            <Lane width={380}>
              <RulesPanel />
              <QualityParamsPanel isHq={isHq} />
            </Lane>
            <Lane width={580}>
              <WorkerCertRulesPanel isHq={isHq} />
            </Lane>
          </Lanes>
        )}
        {tab === 'medical' && <MedicalQualityPanel />}
      </Tabs>
    </ConsolePage>
  )
}
