import { View } from 'react-native'
import { AgreementTick } from './agreement-tick'
import type { BookingAgreements } from './booking-agreements'

type Accepted = { agreedAgreement: boolean; agreedMedical: boolean }

type Props = {
  order: {
    form: Accepted
    change: (changes: Partial<Accepted>) => void
    agreements?: BookingAgreements
  }
  isMedical: boolean
  /** Why the consent to medical care is asked for. */
  medicalNote?: string
}

/** What has to be accepted before an order. */
export function Agreements({ order, isMedical, medicalNote }: Props) {
  const { form, change, agreements } = order
  const shared = { agreements, lead: '已阅读并同意', namesVersion: true }
  return (
    <View>
      <AgreementTick
        kind="service"
        checked={form.agreedAgreement}
        onChange={(agreedAgreement) => change({ agreedAgreement })}
        note="（含服务风险告知与免责条款）"
        {...shared}
      />
      {isMedical ? (
        <AgreementTick
          kind="medical"
          checked={form.agreedMedical}
          onChange={(agreedMedical) => change({ agreedMedical })}
          note={medicalNote}
          {...shared}
        />
      ) : null}
    </View>
  )
}
