import { useState } from 'react'
import { View } from 'react-native'
import { AgreementViewerModal } from '@/auth/agreement-viewer-modal'
import { Button } from '@/core/ui/button'
import type { BookingAgreements } from '@/family/booking/checkout/booking-agreements'

/** Opens the contract that the family is asked to agree to. */
export function AgreementText({ agreements }: { agreements: BookingAgreements }) {
  const [isOpen, setOpen] = useState(false)
  return (
    <View className="items-start">
      <Button
        small
        kind="plain"
        icon="file-lines"
        label="查看协议全文"
        onPress={() => setOpen(true)}
      />
      <AgreementViewerModal
        visible={isOpen}
        name="家政服务电子协议"
        versionNo={agreements.housekeepingAgreementVersion ?? ''}
        summary=""
        content={agreements.housekeepingContent ?? ''}
        onClose={() => setOpen(false)}
      />
    </View>
  )
}
