import { type ReactNode, useState } from 'react'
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
  /** A press on the picture closes it too, and it says so: in these words, if they are given. */
  closesAnywhere?: boolean | string
  /** Papers that are read one after the other: they can be enlarged, and the last one is the end. */
  forReading?: boolean
  /** Stands under the picture. */
  caption?: (at: number) => ReactNode
  onClose: () => void
}

const MOST_ZOOM = 3

/** Pictures at full size, one at a time, beginning with `start`. Expired addresses are renewed. */
export function Lightbox(props: LightboxProps) {
  const {
    title = '查看图片',
    uris,
    start = 0,
    closesAnywhere,
    forReading,
    caption,
    onClose,
  } = props
  const [{ at, zoom }, setShown] = useState({ at: start, zoom: 1 })
  const height = useWindowDimensions().height * (caption ? 0.55 : 0.6)
  const isSeveral = uris.length > 1
  const step = (label: string, by: number) =>
    isSeveral && {
      label,
      disabled: forReading && uris[at + by] === undefined,
      onPress: () => setShown({ at: (at + by + uris.length) % uris.length, zoom: 1 }),
    }
  const enlarge = (label: string, to: number) =>
    forReading && {
      label,
      disabled: to < 1 || to > MOST_ZOOM,
      onPress: () => setShown({ at, zoom: to }),
    }
  const picture = (
    <SmartImage
      uri={uris[at]}
      label={title}
      contentFit="contain"
      className="grow rounded-md bg-muted-soft"
      style={{ height: height * zoom }}
    />
  )
  const hint = closesAnywhere === true ? '点击任意位置关闭' : closesAnywhere
  return (
    <Dialog
      title={title}
      size="large"
      beside={(isSeveral || forReading) && <Line tone="muted">{`${at + 1} / ${uris.length}`}</Line>}
      actions={[
        enlarge('缩小', zoom - 1),
        enlarge('放大', zoom + 1),
        step('上一张', -1),
        step('下一张', 1),
      ]}
      onClose={onClose}
    >
      {hint ? (
        <Control label={hint} onPress={onClose} className="gap-3">
          {picture}
          <Text className="text-center text-small text-muted">{hint}</Text>
        </Control>
      ) : forReading ? (
        // The arrow keys move over an enlarged paper.
        <View
          tabIndex={zoom > 1 ? 0 : undefined}
          className="overflow-hidden web:overflow-auto"
          style={{ height }}
        >
          <View style={{ width: `${zoom * 100}%` }}>{picture}</View>
        </View>
      ) : (
        picture
      )}
      {caption ? <View className="items-center gap-0.5">{caption(at)}</View> : null}
    </Dialog>
  )
}

type ThumbnailsProps = Pick<LightboxProps, 'closesAnywhere'> & {
  label: string
  uris: readonly string[]
  width?: number
  height?: number
  /** Shows all of each picture, as papers need it. */
  contentFit?: 'contain'
  /** Opens the caller's own lightbox, which shows more than these pictures. */
  onOpen?: (at: number) => void
}

/** Small pictures side by side; a press opens them in a `Lightbox`. */
export function Thumbnails({
  label,
  uris,
  width = 72,
  height = width,
  contentFit,
  onOpen,
  ...lightbox
}: ThumbnailsProps) {
  const [opened, setOpened] = useState<number>()
  return (
    <View className="flex-row flex-wrap gap-2">
      {uris.map((uri, at) => (
        <Control
          key={at}
          label={uris.length > 1 ? `查看${label} ${at + 1}` : `查看${label}`}
          onPress={() => (onOpen ?? setOpened)(at)}
          className="rounded-md hover:opacity-80"
        >
          <SmartImage
            uri={uri}
            contentFit={contentFit}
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
