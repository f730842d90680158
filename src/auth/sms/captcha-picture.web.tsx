import {
  type CaptchaPictureProps,
  GLOW,
  LINE,
  OUTLINE_SPACE,
  type OutlineProps,
} from './captcha-picture-props'

// The SVG is drawn as an image: the browser runs nothing of it, and the phone's renderer stays out
// of the bundle.
export function CaptchaPicture({ svg, width, height }: CaptchaPictureProps) {
  return (
    <img
      src={`data:image/svg+xml;charset=utf-8,${encodeURIComponent(svg)}`}
      alt=""
      draggable={false}
      style={{ display: 'block', width, height }}
    />
  )
}

export function PieceOutline({ outline, width, height, scale, glowing }: OutlineProps) {
  const w = width + 2 * OUTLINE_SPACE
  const h = height + 2 * OUTLINE_SPACE
  return (
    <svg
      width={w * scale}
      height={h * scale}
      viewBox={`${-OUTLINE_SPACE} ${-OUTLINE_SPACE} ${w} ${h}`}
      aria-hidden="true"
      style={{ display: 'block' }}
    >
      <path d={outline} {...(glowing ? GLOW : LINE)} />
    </svg>
  )
}
