import { adjustBalance } from '../../caregiver/money/adjustments'
import { adjustments, incomeOf, settlements } from '../../caregiver/money/books'
import { Refusal } from '../../core/answer'
import type { Scene } from '../../core/levers'
import { moneyText } from '../../core/money'
import type { Db } from '../../core/store'
import { type TaxCertificateRecord, taxCertificates } from './register-records'

const WITHHELD: Partial<Record<TaxCertificateRecord['certificate_type'], string>> = {
  income_tax: '个税',
  social_security: '社保',
}

/**
 * Follows a certificate that was registered, changed or judged. Nobody can have paid more for a month
 * than came in for her then: what is taken back since does not undo a tax that was paid.
 */
export function followCertificate(
  scene: Scene,
  before: TaxCertificateRecord | undefined,
  certificate: TaxCertificateRecord,
  admin_name: string,
) {
  const { certificate_type, verify_status } = certificate
  if (WITHHELD[certificate_type] && verify_status !== 'rejected') {
    refuseBeyondIncome(scene.db, certificate)
  }
  followVerdict(scene, before, certificate, admin_name)
}

function refuseBeyondIncome(db: Db, { caregiver_id, period }: TaxCertificateRecord) {
  const withheld = db(taxCertificates).sum(
    ({ amount_cents }) => amount_cents,
    { caregiver_id },
    (one) =>
      one.period === period && !!WITHHELD[one.certificate_type] && one.verify_status !== 'rejected',
  )
  const isOfMonth = ({ created_at }: { created_at: string }) => created_at.startsWith(period)
  const earned =
    db(settlements).sum(incomeOf, { caregiver_id, settle_status: 'settled' }, isOfMonth) +
    db(adjustments).sum(
      ({ amount_cents }) => Math.max(0, amount_cents),
      { caregiver_id },
      (one) => one.certificate_id === undefined && isOfMonth(one),
    )
  if (withheld <= earned) return
  const text = `${period} 的代扣代缴合计 ${moneyText(withheld)}，超过该护理员当月收入 ${moneyText(earned)}，请核对`
  throw new Refusal(400, 'MORE_THAN_EARNED', text)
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
