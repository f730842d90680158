import type { ReactNode } from 'react'
import { View } from 'react-native'
import { Entrance } from '@/core/overlay/entrance'
import { Overlay } from '@/core/overlay/overlay-host'
import { Icon } from '@/core/ui/icon/icon'
import { StatusPill } from '@/core/ui/status-pill'
import { Text } from '@/core/ui/text'
import { palette } from '@/core/ui/theme'

type Props = {
  layer: 'sheet' | 'dialog'
  badge: string
  peer: { name: string; isFamily: boolean }
  onClose?: () => void
  /** The buttons, side by side below the content. */
  buttons?: ReactNode
  children: ReactNode
}

/** Says who is on the other end of a call, over the screen. */
export function CallBox({ layer, badge, peer, onClose, buttons, children }: Props) {
  return (
    <Overlay layer={layer} label={badge} onClose={onClose}>
      <Entrance from="faded" style={{ flex: 1, backgroundColor: palette.scrim }}>
        <View className="flex-1 items-center justify-center p-5">
          <View className="w-full max-w-[340px] gap-5 rounded-2xl bg-surface p-5">
            <View className="items-center gap-2">
              <StatusPill status={{ text: badge, tone: 'brand' }} />
              <View className="my-2 size-20 items-center justify-center rounded-full bg-brand-soft">
                <Icon name={peer.isFamily ? 'user' : 'user-nurse'} tone="brand" size={34} />
              </View>
              <Text role="heading" className="text-center text-headline font-bold">
                {peer.name}
              </Text>
              {children}
            </View>
            {buttons ? <View className="flex-row gap-2">{buttons}</View> : null}
          </View>
        </View>
      </Entrance>
    </Overlay>
  )
}
