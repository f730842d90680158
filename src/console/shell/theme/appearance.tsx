import { useState } from 'react'
import { View } from 'react-native'
import { Button, ConsolePage, Dialog } from '@/console/kit'
import { Icon } from '@/core/ui/icon/icon'
import { Text } from '@/core/ui/text'
import { useTicker } from '@/core/use-ticker'
import { DEFAULT_ADMIN_THEME, type ThemeKey } from './admin-theme'
import { ThemeColorPicker } from './theme-color-picker'
import { useAdminTheme } from './theme-provider'

const NOTICE_MS = 2600

/** What the dialog and the screen share. */
function useThemeEditor() {
  const { theme, setTheme, resetTheme } = useAdminTheme()
  // An object, so that the same words told again begin their time anew.
  const [told, tell] = useState<{ text: string }>()
  useTicker(told ? NOTICE_MS : false, () => tell(undefined), told)

  function change(key: ThemeKey, color: string) {
    const wasAdjusted = setTheme({ ...theme, [key]: color })
    if (wasAdjusted) tell({ text: '该颜色与背景对比度不足，已自动微调以保证可读' })
  }

  return {
    resetAll() {
      resetTheme()
      tell({ text: '已恢复默认配色' })
    },
    picker: (
      <ThemeColorPicker
        theme={theme}
        onChange={change}
        onResetField={(key) => setTheme({ ...theme, [key]: DEFAULT_ADMIN_THEME[key] })}
      />
    ),
    notice: told ? (
      <View
        role="status"
        className="h-8 flex-row items-center gap-2 self-start rounded-md bg-ink px-3"
      >
        <Icon name="circle-info" tone="surface" size={13} />
        <Text className="text-caption text-surface">{told.text}</Text>
      </View>
    ) : null,
  }
}

export function AppearancePopover() {
  const [isOpen, setOpen] = useState(false)
  return (
    <>
      <Button icon="palette" label="外观" onPress={() => setOpen(true)} />
      {isOpen ? <AppearanceDialog onClose={() => setOpen(false)} /> : null}
    </>
  )
}

function AppearanceDialog({ onClose }: { onClose: () => void }) {
  const { picker, notice, resetAll } = useThemeEditor()
  return (
    <Dialog
      title="外观设置"
      size="large"
      onClose={onClose}
      beside={
        <View className="flex-1 flex-row items-center gap-3">
          <Text numberOfLines={1} className="flex-1 text-small text-muted">
            改动即时生效，仅对当前账号生效
          </Text>
          {notice}
          <Button label="恢复默认" onPress={resetAll} />
        </View>
      }
    >
      {picker}
    </Dialog>
  )
}

export function AdminAppearanceScreen() {
  const { picker, notice, resetAll } = useThemeEditor()
  return (
    <ConsolePage title="外观设置" beside={notice} refreshLabel={false}>
      <View className="max-w-[880px] gap-4 rounded-lg border border-line bg-surface p-6">
        <Text className="text-caption text-muted">
          {
            '调节本后台的页面底色、侧边栏底色、主色与文字/边框色。改动即时生效并仅对你当前登录账号生效， 换账号登录各自独立、互不影响；不影响家属端 / 护理端。'
          }
        </Text>
        {picker}
        <View className="flex-row">
          <Button icon="rotate" label="恢复默认配色" onPress={resetAll} />
        </View>
        <Text className="text-small text-muted">
          {
            '说明：也可通过顶栏右上角「外观」入口随时就地调节；业务页面内少量写死的局部装饰色（如表单边框、个别徽标） 暂未全部纳入主题变量，保持原样；仅侧边栏、页面底色、主色及文字/边框色由本页统一控制。'
          }
        </Text>
      </View>
    </ConsolePage>
  )
}
