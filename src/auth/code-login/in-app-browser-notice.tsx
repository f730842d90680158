import { View } from 'react-native'
import { Button } from '@/core/ui/button'
import { Text } from '@/core/ui/text'
import { copyText } from './copy-text'

/** For the browsers of other apps: the way out is the phone's own one. */
export function InAppBrowserNotice() {
  return (
    <View
      role="note"
      className="flex-row items-center gap-3 rounded-xl bg-info-soft py-2 pr-2 pl-4"
    >
      <Text className="flex-1 text-info">无法登录时，请到手机浏览器中打开</Text>
      <Button
        small
        kind="soft"
        label="复制网址"
        onPress={() => copyText(window.location.href, '网址已复制，请到浏览器中粘贴打开')}
      />
    </View>
  )
}
