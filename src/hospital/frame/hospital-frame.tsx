import { type ReactNode, useState } from 'react'
import { useWindowDimensions, View } from 'react-native'
import { useSafeAreaInsets } from 'react-native-safe-area-context'
import { IconButton, SkipLink } from '@/console/kit'
import { Overlay } from '@/core/overlay/overlay-host'
import { type Path, useSafeRouter } from '@/core/router/safe-router'
import { Icon } from '@/core/ui/icon/icon'
import { Press } from '@/core/ui/press'
import { Text } from '@/core/ui/text'
import { palette } from '@/core/ui/theme'
import { useAuth } from '@/session/auth-context'
import { HospitalSidebar, institutionName } from './hospital-sidebar'

const COMPLIANCE =
  '本平台仅提供预约派单与信息对接，医疗操作由签约医院持证医护执行；不承接急救，急症请拨打 120；高风险项目须凭医生医嘱下单'

/** The width below which the side bar waits behind a button, to leave the page room. */
const FOLDS_BELOW = 640

type Props = { path: string; onLogout: () => void; children: ReactNode }

export function HospitalFrame({ path, onLogout, children }: Props) {
  const { profile } = useAuth()
  const router = useSafeRouter()
  const { top, bottom } = useSafeAreaInsets()
  const isFolded = useWindowDimensions().width < FOLDS_BELOW
  const [isMenuOpen, setMenuOpen] = useState(false)
  const closeMenu = () => setMenuOpen(false)

  function open(target: Path) {
    closeMenu()
    if (target !== path) router.replace(target)
  }

  const sidebar = <HospitalSidebar path={path} onOpen={open} onLogout={onLogout} />
  return (
    <View className="flex-1 flex-row bg-page">
      <SkipLink />
      {isFolded ? null : sidebar}
      <View className="min-w-0 flex-1" style={{ paddingTop: top, paddingBottom: bottom }}>
        <View role="banner">
          <View
            className="flex-row gap-2 px-4 py-1.5 md:px-6"
            style={{ backgroundColor: palette.hospital.banner }}
          >
            <View className="h-[18px] justify-center">
              <Icon name="circle-info" tone="warning" size={13} />
            </View>
            <Text className="flex-1 text-small text-warning">{COMPLIANCE}</Text>
          </View>
          <View className="min-h-12 flex-row flex-wrap content-center items-center gap-x-2 border-b border-line bg-surface px-4 py-1 md:px-6">
            {isFolded ? (
              <IconButton
                icon="list-ul"
                label="菜单"
                tone="ink"
                onPress={() => setMenuOpen(true)}
              />
            ) : null}
            <Icon name="hospital" tone="brand" size={15} />
            <Text className="grow font-semibold">{institutionName(profile)}</Text>
            <Text className="text-small text-muted">晴禾乐居 · 专业医疗护理管理后台</Text>
          </View>
        </View>
        <View role="main" className="flex-1">
          {children}
        </View>
      </View>
      {isFolded && isMenuOpen ? (
        <Overlay layer="sheet" label="菜单" onClose={closeMenu}>
          <View className="flex-1 flex-row" style={{ backgroundColor: palette.scrim }}>
            {sidebar}
            <Press label="关闭菜单" onPress={closeMenu} className="flex-1" />
          </View>
        </Overlay>
      ) : null}
    </View>
  )
}
