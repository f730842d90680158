import { useState } from 'react'
import { View } from 'react-native'
import { versionLabel } from '@/core/format/format'
import { Checkbox } from '@/core/ui/checkbox'
import { Text } from '@/core/ui/text'
import { AgreementSheet } from './agreement-sheet'
import { type AgreementKind, agreementOf, type BookingAgreements } from './booking-agreements'

const FIELDS = { service: 'agreedAgreement', medical: 'agreedMedical' } as const

type Accepted = Record<(typeof FIELDS)[AgreementKind], boolean>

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
  const [open, setOpen] = useState<AgreementKind | null>(null)

  const row = (kind: AgreementKind, note?: string) => {
    const { title, version, content } = agreementOf(kind, agreements)
    const name = `《${title} ${versionLabel(version)}》`
    return (
      <Checkbox
        checked={form[FIELDS[kind]]}
        // Nobody can have read a text that has not come.
        disabled={!content}
        onChange={(agreed) => change({ [FIELDS[kind]]: agreed })}
        label={`已阅读并同意${name}`}
      >
        已阅读并同意
        <Text role="link" className="font-semibold text-brand" onPress={() => setOpen(kind)}>
          {name}
        </Text>
        {note}
      </Checkbox>
    )
  }
  return (
    <View>
      {row('service', '（含服务风险告知与免责条款）')}
      {isMedical ? row('medical', medicalNote) : null}
      {open ? (
        <AgreementSheet
          kind={open}
          agreements={agreements}
          onAgree={() => change({ [FIELDS[open]]: true })}
          onClose={() => setOpen(null)}
        />
      ) : null}
    </View>
  )
}
