import type { Area } from '../core/platform'
import { medicalFigures } from '../hospital/figures'
import { QC_READERS } from './rules'

const READERS = { codes: [...QC_READERS.codes, 'medical.quality.view'] }

export const medicalCounters: Area = {
  name: 'medical-counters',
  routes(api) {
    api.get('/api/v1/admin/medical-care/quality', READERS, (call) => medicalFigures(call).quality)
  },
}
