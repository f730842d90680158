import Svg, { Path } from 'react-native-svg'
import { type IconProps, useDrawing } from './icon-props'

export function Icon(props: IconProps) {
  const { size, fill, viewBox, paths } = useDrawing(props)
  return (
    <Svg width={size} height={size} viewBox={viewBox}>
      {paths.map((d) => (
        <Path key={d} d={d} fill={fill} />
      ))}
    </Svg>
  )
}
