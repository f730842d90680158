import type { Scene } from '../core/levers'
import { readSetting, saveSetting } from '../core/settings'
import type { Db } from '../core/store'

/** The outside services whose connection a console can test. */
type Service = 'text' | 'image' | 'voice' | 'geocoding' | 'places' | 'recognition'

const FAILURES = {
  auth_failed: '服务商拒绝了该凭证，请核对后重新保存',
  quota_exhausted: '服务商账户额度已用尽，请充值后重试',
  error: '服务商暂时没有响应，请稍后重试',
}

type Failure = keyof typeof FAILURES

/** What a failure says of the service in its settings. */
export const FAILURE_STATES = {
  auth_failed: 'invalid',
  quota_exhausted: 'exhausted',
  error: 'error',
} as const satisfies Record<Failure, string>

/** Lets a service's connection test fail in one way, until it is pulled without a `status`. */
export function failConnection(
  { db }: Scene,
  { service, status }: { service: Service; status?: Failure },
) {
  saveSetting(db, `connection_failure_${service}`, status)
}

/** Why a service's connection test fails; nothing while the service answers. */
export function connectionFailure(db: Db, service: Service) {
  const status = readSetting(db, `connection_failure_${service}`) as Failure | undefined
  return status && { status, message: FAILURES[status] }
}
