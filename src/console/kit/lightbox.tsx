import { useState } from 'react'
import { useWindowDimensions, View } from 'react-native'
import { SmartImage } from '@/core/ui/smart-image'
import { Text } from '@/core/ui/text'
import { Control } from './control'
import { Dialog } from './dialog'
import { Line } from './line'

type LightboxProps = {
  title?: string
  uris: readonly string[]
  start?: number
  /** A press on the picture closes it too, and it says so. */
  closesAnywhere?: boolean
  onClose: () => void
}

/**
 * Pictures at full size, one at a time, beginning with `start`. Expired addresses are renewed.
 * @public
 */
export function Lightbox(props: LightboxProps) {
  const { title = '查看图片', uris, start = 0, closesAnywhere, onClose } = props
  const [at, setAt] = useState(start)
  const { height } = useWindowDimensions()
  const step = (by: number) => () => setAt((at + by + uris.length) % uris.length)
  const isSeveral = uris.length > 1
  const picture = (
    <SmartImage
      uri={uris[at]}
      label={title}
      contentFit="contain"
      className="rounded-md bg-muted-soft"
      style={{ height: height * 0.6 }}
    />
  )
  return (
    <Dialog
      title={title}
      size="large"
      beside={isSeveral && <Line tone="muted">{`${at + 1} / ${uris.length}`}</Line>}
      actions={[
        isSeveral && { label: '上一张', onPress: step(-1) },
        isSeveral && { label: '下一张', onPress: step(1) },
      ]}
      onClose={onClose}
    >
      {closesAnywhere ? (
        <Control label="点击任意位置关闭" onPress={onClose} className="gap-3">
          {picture}
          <Text className="text-center text-small text-muted">点击任意位置关闭</Text>
        </Control>
      ) : (
        picture
      )}
    </Dialog>
  )
}

type ThumbnailsProps = Pick<LightboxProps, 'closesAnywhere'> & {
  label: string
  uris: readonly string[]
  width?: number
  height?: number
}

/** Small pictures side by side; a press opens them in a `Lightbox`. */
export function Thumbnails({
  label,
  uris,
  width = 72,
  height = width,
  ...lightbox
}: ThumbnailsProps) {
  const [opened, setOpened] = useState<number>()
  return (
    <View className="flex-row flex-wrap gap-2">
      {uris.map((uri, at) => (
        <Control
          key={at}
          label={uris.length > 1 ? `查看${label} ${at + 1}` : `查看${label}`}
          onPress={() => setOpened(at)}
          className="rounded-md hover:opacity-80"
        >
          <SmartImage
            uri={uri}
            className="rounded-md border border-line"
            style={{ width, height }}
          />
        </Control>
      ))}
      {opened !== undefined && (
        <Lightbox
          {...lightbox}
          title={label}
          uris={uris}
          start={opened}
          onClose={() => setOpened(undefined)}
        />
      )}
    </View>
  )
}
