import { View } from 'react-native'
import { versionLabel } from '@/core/format/format'
import { Checkbox } from '@/core/ui/checkbox'
import { Text } from '@/core/ui/text'
import { type AgreementKind, agreementOf } from './booking-agreements'
import type { Booking } from './use-booking'

type Props = { booking: Booking; onOpen: (kind: AgreementKind) => void }

/** What has to be accepted before an order. */
export function Agreements({ booking: { form, change, needs, agreements }, onOpen }: Props) {
  const nameOf = (kind: AgreementKind) => {
    const { title, version } = agreementOf(kind, agreements)
    return `《${title} ${versionLabel(version)}》`
  }
  const link = (kind: AgreementKind) => (
    <Text role="link" className="font-semibold text-brand" onPress={() => onOpen(kind)}>
      {nameOf(kind)}
    </Text>
  )
  return (
    <View>
      <Checkbox
        checked={form.agreedAgreement}
        onChange={(agreedAgreement) => change({ agreedAgreement })}
        label={`已阅读并同意${nameOf('service')}`}
      >
        已阅读并同意{link('service')}（含服务风险告知与免责条款）
      </Checkbox>
      {needs.isMedical ? (
        <Checkbox
          checked={form.agreedMedical}
          onChange={(agreedMedical) => change({ agreedMedical })}
          label={`已阅读并同意${nameOf('medical')}`}
        >
          已阅读并同意{link('medical')}
        </Checkbox>
      ) : null}
    </View>
  )
}
