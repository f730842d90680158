import { ConsolePage, Loaded, Notice, StatTiles } from '@/console/kit'
import { useScreenQuery } from '@/core/query/use-screen-query'
import { qualityCounters } from './risk-requests'

const TILES = [
  { key: 'pending', label: '待质控', tone: 'warning', icon: 'hourglass-half' },
  { key: 'overdue', label: '超时未质控', tone: 'danger', icon: 'clock' },
  { key: 'highRisk', label: '高风险工单', tone: 'danger', icon: 'triangle-exclamation' },
  { key: 'recordingMissing', label: '留痕缺失', tone: 'violet', icon: 'folder-open' },
] as const

export function HospitalQualityScreen() {
  const query = useScreenQuery(qualityCounters)
  return (
    <ConsolePage
      title="医疗护理质控"
      subtitle="查看本机构医疗工单质控告警与留痕缺失情况"
      refreshLabel={false}
    >
      <Loaded query={query}>
        {(counters) => (
          <StatTiles
            least={150}
            stats={TILES.map(({ key, ...tile }) => ({
              ...tile,
              value: (counters[key] ?? 0).toLocaleString('zh-CN'),
              note: '本机构医疗工单',
            }))}
          />
        )}
      </Loaded>
      <Notice>质控处置由总部审核执行，本页仅作只读指标查看。</Notice>
    </ConsolePage>
  )
}
