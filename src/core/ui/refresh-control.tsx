import { RefreshControl as PlatformRefreshControl, type RefreshControlProps } from 'react-native'
import { colors } from './theme'

/** Pull to refresh, for the `refreshControl` of any list or scroll view; see `usePull`. */
export function RefreshControl(props: RefreshControlProps) {
  return <PlatformRefreshControl tintColor={colors.brand} colors={[colors.brand]} {...props} />
}
