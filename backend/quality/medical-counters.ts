import type { MedicalQualityCounters } from '@/console/quality/quality-types'
import type { Area } from '../core/platform'
import { QC_READERS } from './rules'

const READERS = { codes: [...QC_READERS.codes, 'medical.quality.view'] }

export const medicalCounters: Area = {
  name: 'medical-counters',
  routes(api) {
    // They count the hospitals' work orders, of which the stand-in keeps none yet.
    api.get(
      '/api/v1/admin/medical-care/quality',
      READERS,
      (): MedicalQualityCounters => ({ pending: 0, overdue: 0, highRisk: 0, recordingMissing: 0 }),
    )
  },
}
