import { versionLabel } from '@/core/format/format'
import { Button } from '@/core/ui/button'
import { Text } from '@/core/ui/text'
import { TallSheet } from '../tall-sheet'
import {
  agreementOf,
  type BookingAgreements,
  type ContractKind,
  NO_TEXT_YET,
} from './booking-agreements'
import { Hint } from './booking-section'

type Props = {
  kind: ContractKind
  agreements?: BookingAgreements
  onAgree: () => void
  onClose: () => void
}

/** The whole text of an agreement. Closing it agrees to nothing. */
export function AgreementSheet({ kind, agreements, onAgree, onClose }: Props) {
  const { title, version, content } = agreementOf(kind, agreements)
  const filing = agreements?.icp ? ` ｜ ${agreements.icp}` : ''
  return (
    <TallSheet
      title={title}
      onClose={onClose}
      footer={
        <>
          <Hint>协议版本号将随订单快照存档{filing}</Hint>
          <Button
            label="我已阅读并同意"
            // Nobody can have read a text that has not come.
            disabled={!content}
            onPress={() => {
              onAgree()
              onClose()
            }}
          />
        </>
      }
    >
      <Hint>版本 {versionLabel(version)}</Hint>
      {(content || NO_TEXT_YET).split('\n').map((paragraph, at) => (
        <Text key={at}>{paragraph}</Text>
      ))}
    </TallSheet>
  )
}
