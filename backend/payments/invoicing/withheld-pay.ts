import { adjustBalance } from '../../caregiver/money/adjustments'
import type { Scene } from '../../core/levers'
import type { Area } from '../../core/platform'
import { type TaxCertificateRecord, taxCertificates } from './register-records'

const WITHHELD: Partial<Record<TaxCertificateRecord['certificate_type'], string>> = {
  income_tax: '个税',
  social_security: '社保',
}

/**
 * Follows the verdict on a certificate. What was paid to the authorities for her is taken from her
 * balance while it is verified, or she would be paid it as well. A change opens the verdict again, so
 * what was taken goes back as it stood `before`.
 */
export function followVerdict(
  scene: Scene,
  before: TaxCertificateRecord | undefined,
  certificate: TaxCertificateRecord,
  admin_name: string,
) {
  const wasTaken = before?.verify_status === 'verified'
  const isDue = certificate.verify_status === 'verified'
  if (wasTaken === isDue) return
  const { id, caregiver_id, city_id, certificate_type, period, amount_cents } = isDue
    ? certificate
    : before!
  const kind = WITHHELD[certificate_type]
  if (!kind) return
  adjustBalance(scene, {
    caregiver_id,
    city_id,
    amount_cents: isDue ? -amount_cents : amount_cents,
    remark: `${isDue ? '代扣代缴' : '退回代扣代缴'} ${period} ${kind}`,
    admin_name,
    certificate_id: id,
  })
}

/** Takes what was verified before balances knew of certificates. */
export const withheldPay: Area = {
  name: 'withheld-pay',
  seed(db, { now }) {
    for (const one of db(taxCertificates).list({ verify_status: 'verified' })) {
      followVerdict({ db, now }, undefined, one, '')
    }
  },
}
