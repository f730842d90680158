import { readConfigs } from '../console/configs'
import type { Db } from '../core/store'

export const EXEMPTION = {
  cert_exempt_whitelist: {
    default: [] as number[],
    shape: {
      fits: (ids: unknown) =>
        Array.isArray(ids) && ids.every((id) => Number.isInteger(id) && id > 0),
      text: '护工 ID 的列表',
    },
  },
}

/** A test account, of which no certificate or qualification is asked. Every other gate holds. */
export const isExempt = (db: Db, accountId: number) =>
  readConfigs(db, EXEMPTION).cert_exempt_whitelist.includes(accountId)
