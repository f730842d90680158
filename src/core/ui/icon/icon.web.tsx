import { type IconProps, useDrawing } from './icon-props'

// The browser draws SVG itself: the phone's renderer stays out of the first load.
export function Icon(props: IconProps) {
  const { size, fill, viewBox, paths } = useDrawing(props)
  return (
    <svg
      width={size}
      height={size}
      viewBox={viewBox}
      aria-hidden="true"
      style={{ flexShrink: 0, fill }}
    >
      {paths.map((d) => (
        <path key={d} d={d} />
      ))}
    </svg>
  )
}
