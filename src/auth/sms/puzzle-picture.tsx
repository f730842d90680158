import { useEffect, useState } from 'react'
import { StyleSheet, View } from 'react-native'
import { Icon } from '@/core/ui/icon/icon'
import { palette } from '@/core/ui/theme'
import { CaptchaPicture, PieceOutline } from './captcha-picture'
import { OUTLINE_SPACE } from './captcha-picture-props'
import { Pulse } from './pulse'
import { type Gap, isNearGap, type PuzzleSize } from './slider-geometry'

type Props = {
  background: string
  puzzle: string
  size: PuzzleSize
  height: number
  gap?: Gap
  scale: number
  /** The piece's left edge. */
  left: number
  verified: boolean
  /** The piece shakes each time that this rises. */
  failures: number
}

/** The picture with its piece; both light up where they nearly meet. */
export function PuzzlePicture(props: Props) {
  const { background, puzzle, size, height, gap, scale, left, verified, failures } = props
  const { sliderWidth, puzzleWidth, puzzleHeight } = size
  const shift = useShake(failures)
  const hint = !verified && isNearGap(left, gap) ? gap : undefined
  const piece = { width: puzzleWidth, height: puzzleHeight, scale }

  return (
    <View
      className="self-center overflow-hidden rounded-xl bg-page web:select-none"
      style={{ width: sliderWidth * scale, height: height * scale }}
    >
      <CaptchaPicture svg={background} width={sliderWidth * scale} height={height * scale} />
      {hint ? (
        <View style={at(hint.x - OUTLINE_SPACE, hint.y - OUTLINE_SPACE, scale)}>
          <Pulse>
            <PieceOutline outline={hint.outline} {...piece} />
          </Pulse>
        </View>
      ) : null}
      <View style={at(left + shift, Math.max((height - puzzleHeight) / 2, 0), scale)}>
        <CaptchaPicture svg={puzzle} width={puzzleWidth * scale} height={puzzleHeight * scale} />
        {hint ? (
          <View style={at(-OUTLINE_SPACE, -OUTLINE_SPACE, scale)}>
            <PieceOutline outline={hint.outline} {...piece} glowing />
          </View>
        ) : null}
      </View>
      {verified ? (
        <View className="items-center justify-center bg-surface/70" style={StyleSheet.absoluteFill}>
          <Icon name="circle-check" size={48} color={palette.puzzle} />
        </View>
      ) : null}
    </View>
  )
}

const at = (left: number, top: number, scale: number) =>
  ({ position: 'absolute', left: left * scale, top: top * scale }) as const

/** How far the piece is off its place after a failed attempt. */
function useShake(failures: number) {
  const [shift, setShift] = useState(0)
  useEffect(() => {
    if (failures === 0) return
    const steps = [9, -9, 6, -6, 0].map((by, step) => setTimeout(() => setShift(by), step * 70))
    return () => {
      for (const step of steps) clearTimeout(step)
    }
  }, [failures])
  return shift
}
