import { useQuery } from '@tanstack/react-query'
import { View } from 'react-native'
import type { AppRole } from '@/core/logins/saved-logins'
import { QueryView } from '@/core/query/query-view'
import { Button } from '@/core/ui/button'
import { Sheet } from '@/core/ui/sheet'
import { Text } from '@/core/ui/text'
import { alipayPage } from '../social/social-requests'
import { copyText } from './copy-text'

/** For a phone's browser that could not hand over to Alipay: the authorisation as an address. */
export function AlipayGuide({ role, onClose }: { role: AppRole; onClose: () => void }) {
  // Fetched before the tap: a browser lets a page copy only while it answers one.
  const page = useQuery(alipayPage(role))
  const address = page.data ?? ''

  return (
    <Sheet visible title="支付宝授权没有完成？" onClose={onClose}>
      <View className="gap-4 px-5">
        <Text>可以复制授权链接，在支付宝或其他浏览器中粘贴打开。同意授权后，在那里就已登录。</Text>
        <QueryView inline query={page} loading={<Address text="正在获取授权链接…" />}>
          {(text) => <Address text={text} />}
        </QueryView>
        <View className="gap-2">
          <Button
            label="复制授权链接"
            disabled={!address}
            onPress={() => copyText(address, '授权链接已复制')}
          />
          <Button label="知道了" kind="plain" onPress={onClose} />
        </View>
      </View>
    </Sheet>
  )
}

const Address = ({ text }: { text: string }) => (
  <Text selectable numberOfLines={2} className="rounded-xl bg-page p-3 text-muted">
    {text}
  </Text>
)
