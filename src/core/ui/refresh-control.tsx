import { RefreshControl as PlatformRefreshControl, type RefreshControlProps } from 'react-native'
import { useColor } from './use-color'

/** Pull to refresh, for the `refreshControl` of any list or scroll view; see `usePull`. */
export function RefreshControl(props: RefreshControlProps) {
  const brand = useColor('brand')
  return <PlatformRefreshControl tintColor={brand} colors={[brand]} {...props} />
}
