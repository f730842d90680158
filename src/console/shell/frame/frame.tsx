import { View } from 'react-native'
import { EmptyState, Loaded, SkipLink } from '@/console/kit'
import type { Loadable } from '@/core/query/query-view'
import { useAuth } from '@/session/auth-context'
import { isComputer } from '../browser'
import { isFinancePage, isNationwidePage } from '../menus'
import { PcOnlyNotice } from '../pc-only-notice'
import { useBranchCity } from '../scope/branch-city'
import { useFinanceCity } from '../scope/finance-city'
import { useRegionScope } from '../scope/region-scope'
import { AppearancePopover } from '../theme/appearance'
import { AdminThemeProvider } from '../theme/theme-provider'
import { FinanceCitySwitcher } from '../widgets/finance-city-switcher'
import { IpCityBadge } from '../widgets/ip-city'
import { RegionScopePicker, ScopeChip } from '../widgets/scope-picker'
import { admissionOf, type Namespace } from './admission'
import { CityBanner } from './city-banner'
import { OpenPages, useStaysOpen } from './open-pages'
import { Sidebar } from './sidebar'
import { useAdmission } from './use-admission'

type Props = {
  namespace: Namespace
  path: string
  settled: Loadable<unknown>
  isLikely: boolean
  isInherited: boolean
}

/** What stands around the screens of a logged-in account. */
export function Frame({ namespace, path, settled, isLikely, isInherited }: Props) {
  const { profile } = useAuth()
  const isSettled = settled.data !== undefined
  const page = { namespace, path, isInherited }
  const admission = useAdmission(page, isSettled)
  const isOpen = useStaysOpen(admission === 'open', admission === 'denied')
  // The page reads beside the rights to it, unseen until they are there.
  const saved = { profile, hasEntered: false, isInspecting: false }
  const isReading = !isSettled && isLikely && admissionOf({ ...page, ...saved }) === 'open'
  if (!isComputer()) return <PcOnlyNotice />

  return (
    <AdminThemeProvider userId={profile?.id}>
      <View className="flex-1 flex-row bg-page">
        <SkipLink />
        <Sidebar namespace={namespace} path={path} isSettled={isSettled} />
        <View className="min-w-0 flex-1">
          <View
            role="banner"
            className="h-12 flex-row items-center gap-2 border-b border-line bg-surface px-6"
          >
            <View className="flex-1 flex-row">
              {isSettled ? <Place namespace={namespace} path={path} /> : null}
            </View>
            <IpCityBadge />
            <AppearancePopover />
          </View>
          <CityBanner />
          <View role="main" className="flex-1">
            {isSettled ? null : (
              <View className="p-6">
                <Loaded query={settled}>{() => null}</Loaded>
              </View>
            )}
            {admission === 'denied' && !isOpen ? (
              <View className="flex-1 justify-center pb-24">
                <EmptyState
                  icon="lock"
                  title="当前账号无权限访问该模块"
                  description="请从左侧菜单选择其他模块"
                />
              </View>
            ) : null}
            <OpenPages isFrontOpen={isOpen || isReading} isHidden={isReading} />
          </View>
        </View>
      </View>
    </AdminThemeProvider>
  )
}

/** Says for which cities the screens speak. */
function Place({ namespace, path }: Pick<Props, 'namespace' | 'path'>) {
  const { locked } = useRegionScope()
  const branchCity = useBranchCity()
  const financeCity = useFinanceCity()
  if (!locked && isNationwidePage(path))
    return <ScopeChip icon="earth-asia" caption="适用范围" place="全国" />
  if (!locked && isFinancePage(path))
    return <FinanceCitySwitcher value={financeCity.value} onChange={financeCity.setValue} />
  if (namespace === 'admin' || locked) return <RegionScopePicker />
  return <ScopeChip icon="city" caption="当前城市" place={branchCity ?? '全国'} />
}
