import { useState } from 'react'
import { View } from 'react-native'
import { versionLabel } from '@/core/format/format'
import { Checkbox } from '@/core/ui/checkbox'
import { Text } from '@/core/ui/text'
import { AgreementSheet } from '../checkout/agreement-sheet'
import { type AgreementKind, agreementOf } from '../checkout/booking-agreements'
import type { PackageOrder } from './use-package-order'

const FIELDS = { service: 'agreedAgreement', medical: 'agreedMedical' } as const

type Props = { order: PackageOrder; isMedical: boolean }

/** What has to be accepted before the order. */
export function PackageAgreements({ order: { form, change, agreements }, isMedical }: Props) {
  const [open, setOpen] = useState<AgreementKind | null>(null)

  const row = (kind: AgreementKind, remark: string) => {
    const { title, version } = agreementOf(kind, agreements)
    const name = `《${title} ${versionLabel(version)}》`
    return (
      <Checkbox
        checked={form[FIELDS[kind]]}
        onChange={(agreed) => change({ [FIELDS[kind]]: agreed })}
        label={`已阅读并同意${name}`}
      >
        已阅读并同意
        <Text role="link" className="font-semibold text-brand" onPress={() => setOpen(kind)}>
          {name}
        </Text>
        {remark}
      </Checkbox>
    )
  }
  return (
    <View>
      {row('service', '（含服务风险告知与免责条款）')}
      {isMedical ? row('medical', '（套餐含医疗护理项目）') : null}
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
