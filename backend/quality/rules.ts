import { QC_READERS, QC_RULE_MAKERS, QUALIFICATION_KEEPERS } from '@/console/shell/rights'
import { readConfigs, saveConfigs } from '../console/configs'
import { type ConfigKeys, numberUpTo } from '../core/config-keys'
import type { Area } from '../core/platform'
import type { Db } from '../core/store'
import { refuseOutdated, withVersion } from '../core/versions'
import { OVERTIME } from '../orders/dispatch-settings'

const THRESHOLDS = {
  /** A recording that lacks more of its service than this is as good as none. */
  recording_missing_min: { title: '录音缺失判定', default: 10, shape: numberUpTo(1440) },
  gps_break_min: { title: 'GPS 断点时长阈值', default: 10, shape: numberUpTo(1440) },
  ...OVERTIME,
  service_short_ratio: { title: '服务不足时比例阈值', default: 0.5, shape: numberUpTo(1) },
  fence_radius_m: { title: '围栏半径', default: 300, shape: numberUpTo(1000) },
} satisfies ConfigKeys

const LEAST_RECORDING = {
  recording_min_duration_sec: {
    default: 30,
    shape: numberUpTo(86_400),
    writers: QUALIFICATION_KEEPERS,
  },
} satisfies ConfigKeys

export const thresholdsOf = (db: Db) => readConfigs(db, { ...THRESHOLDS, ...LEAST_RECORDING })

const PATH = '/api/v1/admin/qc/rules'

/** A number that the console sends as it was typed. */
const numberOf = (sent: unknown) =>
  typeof sent === 'string' && /^\d+(\.\d+)?$/.test(sent.trim()) ? Number(sent) : sent

export const qualityRules: Area = {
  name: 'quality-rules',
  configKeys: LEAST_RECORDING,
  routes(api) {
    api.get(PATH, QC_READERS, ({ db }) => withVersion(readConfigs(db, THRESHOLDS)))

    api.put(PATH, { ...QC_RULE_MAKERS, action: '修改质控规则' }, (call) => {
      const { db, body, request, logAs } = call
      refuseOutdated(request, readConfigs(db, THRESHOLDS))
      const values = Object.keys(THRESHOLDS).map((key) => [key, numberOf(body[key])])
      saveConfigs(db, THRESHOLDS, Object.fromEntries(values))
      logAs(JSON.stringify(readConfigs(db, THRESHOLDS)))
      return { ok: true }
    })
  },
}
