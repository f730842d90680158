import { entryIn } from '@/core/format/safe'
import type { StatusEntry } from '@/core/status/status'
import type { AlertType } from '../quality-types'

const QC_ALERT_TYPES: Record<string, StatusEntry> = {
  recording_missing: { text: '录音缺失', tone: 'danger' },
  recording_interrupt: { text: '录音中断', tone: 'orange' },
  recording_refused: { text: '家属不同意录音', tone: 'warning' },
  gps_break: { text: 'GPS断点', tone: 'warning' },
  service_overtime: { text: '服务超时', tone: 'danger' },
  service_short: { text: '服务不足时', tone: 'warning' },
  fence_out: { text: '围栏外打卡', tone: 'violet' },
  arrive_manual: { text: '人工到达打卡', tone: 'warning' },
  arrive_no_geocode: { text: '打卡缺坐标', tone: 'danger' },
  dispatch_failed: { text: '派单失败', tone: 'warning' },
  visit_missed: { text: '到时未开始服务', tone: 'danger' },
  complaint_missing: { text: '投诉异常', tone: 'danger' },
} satisfies Record<AlertType, StatusEntry>

/** The name of an alert's type. One that is not known shows as it came. */
export const alertTypeOf = (type: string): StatusEntry =>
  entryIn(QC_ALERT_TYPES, type) ?? { text: type, tone: 'neutral' }
