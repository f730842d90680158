import { useState } from 'react'
import { Chips, FailureNotice, Loaded, Section, StatTiles } from '@/console/kit'
import { catalogCities } from '@/console/shell'
import { safeNumber } from '@/core/format/safe'
import { useScreenQuery } from '@/core/query/use-screen-query'
import { useLast } from '@/core/use-last'
import { medicalCounters } from './quality-requests'

const MEDICAL_QC_CARDS = [
  { key: 'pending', label: '待质控', tone: 'warning', icon: 'clipboard-check' },
  { key: 'overdue', label: '超时未质控(>24h)', tone: 'danger', icon: 'clock' },
  { key: 'highRisk', label: '高风险工单', tone: 'danger', icon: 'triangle-exclamation' },
  { key: 'recordingMissing', label: '留痕缺失单量', tone: 'violet', icon: 'file-circle-question' },
] as const

const CITIES_OFFERED = 6

export function MedicalQualityPanel() {
  const [cityId, setCityId] = useState('')
  const cities = useScreenQuery(catalogCities)
  const counters = useScreenQuery(medicalCounters(cityId))
  const last = useLast(counters.data)
  // The numbers stay while the next are read, but not as those of a city that could not be.
  const data = counters.error ? counters.data : last
  const choices = (cities.data ?? [])
    .slice(0, CITIES_OFFERED)
    .map(({ id, name }) => ({ key: String(id), label: name }))
  return (
    <Section title="医疗护理质控" note="医疗护理工单的质控告警与留痕缺失监控（只读）">
      {choices.length > 0 ? (
        <Chips label="城市" choices={choices} toggles value={cityId} onChange={setCityId} />
      ) : null}
      <FailureNotice query={cities} unless={counters} title="城市列表加载失败" />
      <Loaded query={{ ...counters, data }}>
        {(counts) => (
          <StatTiles
            stats={MEDICAL_QC_CARDS.map(({ key, ...card }) => ({
              ...card,
              value: safeNumber(counts[key]).toLocaleString('zh-CN'),
              note: '医疗护理工单',
            }))}
          />
        )}
      </Loaded>
    </Section>
  )
}
