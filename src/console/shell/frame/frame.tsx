import { usePathname } from 'expo-router'
import { View } from 'react-native'
import type { Loadable } from '@/core/query/query-view'
import { isComputer } from '../browser'
import { PcOnlyNotice } from '../pc-only-notice'
import type { Namespace } from './admission'
import { OpenPages } from './open-pages'
import { useAdmission } from './use-admission'

type Props = { namespace: Namespace; settled: Loadable<unknown>; isInherited: boolean }

export function Frame({ namespace, settled, isInherited }: Props) {
  const path = usePathname()
  const admission = useAdmission({ namespace, path, isInherited }, settled.data !== undefined)
  if (!isComputer()) return <PcOnlyNotice />
  return (
    <View className="flex-1 flex-row">
      <View className="w-[232px] bg-brand-deep" />
      <View className="flex-1">
        <OpenPages isFrontOpen={admission === 'open'} />
      </View>
    </View>
  )
}
