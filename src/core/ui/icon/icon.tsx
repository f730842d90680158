import Svg, { Path } from 'react-native-svg'
import { drawing, type IconProps } from './icon-props'

export function Icon(props: IconProps) {
  const { size, fill, viewBox, paths } = drawing(props)
  return (
    <Svg width={size} height={size} viewBox={viewBox}>
      {paths.map((d) => (
        <Path key={d} d={d} fill={fill} />
      ))}
    </Svg>
  )
}
