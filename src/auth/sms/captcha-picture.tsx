import Svg, { Path, SvgXml } from 'react-native-svg'
import {
  type CaptchaPictureProps,
  GLOW,
  LINE,
  OUTLINE_SPACE,
  type OutlineProps,
} from './captcha-picture-props'

/** A picture that the backend has sent as SVG. */
export function CaptchaPicture({ svg, width, height }: CaptchaPictureProps) {
  return <SvgXml xml={svg} width={width} height={height} />
}

/** The edge of the piece, in a box that reaches `OUTLINE_SPACE` beyond it. */
export function PieceOutline({ outline, width, height, scale, glowing }: OutlineProps) {
  const w = width + 2 * OUTLINE_SPACE
  const h = height + 2 * OUTLINE_SPACE
  return (
    <Svg
      width={w * scale}
      height={h * scale}
      viewBox={`${-OUTLINE_SPACE} ${-OUTLINE_SPACE} ${w} ${h}`}
    >
      <Path d={outline} {...(glowing ? GLOW : LINE)} />
    </Svg>
  )
}
