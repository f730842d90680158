import { type ReactNode, useState } from 'react'
import { View } from 'react-native'
import { useAction } from '@/core/query/use-action'
import { Icon } from '@/core/ui/icon/icon'
import { Press } from '@/core/ui/press'
import { Spinner } from '@/core/ui/spinner'
import { Text } from '@/core/ui/text'
import { CaptchaHeader } from './captcha-header'
import { PuzzlePicture } from './puzzle-picture'
import { displayScale, type PuzzleSize, pieceLeft, readPicture, settle } from './slider-geometry'
import { SliderTrack } from './slider-track'

type Props = {
  background?: string
  puzzle?: string
  meta: PuzzleSize
  verified: boolean
  loading: boolean
  onRefresh: () => void
  onVerify: (x: number) => Promise<{ ok: boolean; error?: string }>
  /** Called by who cannot do it: another puzzle may be easier, and a person can be asked. */
  onHelp: () => void
  /** The close control. */
  headerRight: ReactNode
}

export function SliderCaptchaField({ background, puzzle, ...props }: Props) {
  if (background && puzzle) return <Puzzle background={background} puzzle={puzzle} {...props} />
  const { loading, onRefresh } = props
  return (
    <View className="h-[60px] justify-center">
      {loading ? (
        <Spinner />
      ) : (
        <Press onPress={onRefresh} className="items-center justify-center">
          <Text className="font-semibold text-brand">点击加载滑动验证</Text>
        </Press>
      )}
    </View>
  )
}

const NEEDS_NEW_PUZZLE = /过多|过期|刷新/

function Puzzle({
  background,
  puzzle,
  meta,
  verified,
  loading,
  onRefresh,
  onVerify,
  onHelp,
  headerRight,
}: Props & { background: string; puzzle: string }) {
  const [width, setWidth] = useState(0)
  const [isDragging, setDragging] = useState(false)
  const [thumb, setThumb] = useState(0)
  const [errorText, setErrorText] = useState('')
  const [failures, setFailures] = useState(0)

  const { height, gap } = readPicture(background)
  const scale = displayScale(meta, width)

  const attempt = useAction(
    (released: number) => onVerify(settle(pieceLeft(meta, released), gap)),
    {
      reload: false,
      onDone({ ok, error }) {
        if (ok) return
        const text = error || '位置不对，请重试'
        setThumb(0)
        setErrorText(text)
        setFailures((count) => count + 1)
        if (NEEDS_NEW_PUZZLE.test(text)) onRefresh()
      },
    },
  )

  return (
    <View>
      <CaptchaHeader title="安全验证" hint="拖动下方滑块完成拼图" right={headerRight} />
      <View className="gap-3" onLayout={({ nativeEvent }) => setWidth(nativeEvent.layout.width)}>
        <PuzzlePicture
          background={background}
          puzzle={puzzle}
          size={meta}
          height={height}
          gap={gap}
          scale={scale}
          left={pieceLeft(meta, thumb)}
          verified={verified}
          failures={failures}
        />
        <SliderTrack
          size={meta}
          gap={gap}
          scale={scale}
          thumb={thumb}
          verified={verified}
          locked={verified || attempt.isBusy}
          onMove={setThumb}
          onDragging={setDragging}
          onRelease={(released) => verified || attempt.run(released)}
        />
      </View>

      <View className="mt-1 flex-row items-center justify-between">
        <Press
          onPress={onHelp}
          disabled={loading}
          className={`flex-row items-center gap-1.5 pr-2 ${loading ? 'opacity-45' : ''}`}
        >
          <Icon name="hand" size={16} tone="muted" />
          <Text className="text-muted">我不会</Text>
        </Press>
        <Press
          label="换一张拼图"
          onPress={onRefresh}
          disabled={loading}
          className={`w-11 items-end justify-center ${loading ? 'opacity-45' : ''}`}
        >
          <Icon name="rotate" size={18} tone="muted" />
        </Press>
      </View>
      {/* The line's room is kept, so that the puzzle stays in place under the finger. */}
      <View className="-mb-3 min-h-6">
        {errorText && !verified && !isDragging ? (
          <Text role="alert" className="text-center text-danger">
            {errorText}
          </Text>
        ) : null}
      </View>
    </View>
  )
}
