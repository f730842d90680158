import { useState } from 'react'
import { View } from 'react-native'
import { AgreementViewerModal } from '@/auth/agreement-viewer-modal'
import { queryClient } from '@/core/query/query-client'
import { useAction } from '@/core/query/use-action'
import { Button } from '@/core/ui/button'
import { bookingAgreements } from '@/family/booking/checkout/booking-requests'

/** Opens the contract that the family is asked to agree to. */
export function AgreementText() {
  const [shown, setShown] = useState<Awaited<ReturnType<typeof bookingAgreements.queryFn>>>()
  const open = useAction(() => queryClient.fetchQuery(bookingAgreements), {
    reload: false,
    failed: { otherwise: '协议内容加载失败，请稍后重试' },
    onDone: setShown,
  })
  return (
    <View className="items-start">
      <Button
        small
        kind="plain"
        icon="file-lines"
        label="查看协议全文"
        onPress={() => open.run()}
      />
      <AgreementViewerModal
        visible={shown !== undefined}
        name="家政服务电子协议"
        versionNo={shown?.housekeepingAgreementVersion ?? ''}
        summary=""
        content={shown?.housekeepingContent ?? ''}
        onClose={() => setShown(undefined)}
      />
    </View>
  )
}
