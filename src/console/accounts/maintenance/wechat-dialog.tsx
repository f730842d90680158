import { View } from 'react-native'
import { Dialog, Line } from '@/console/kit'
import { reloadShown } from '@/core/query/query-client'
import { QrCode } from '@/core/ui/qr-code'
import { Spinner } from '@/core/ui/spinner'

export type Binding = { name: string; url: string }

export function WechatDialog({ name, url, onClose }: Binding & { onClose: () => void }) {
  function refresh() {
    onClose()
    void reloadShown()
  }
  return (
    <Dialog
      title={`绑定微信 · ${name}`}
      onClose={onClose}
      actions={[
        { label: '关闭', onPress: onClose },
        { label: '刷新状态', kind: 'primary', onPress: refresh },
      ]}
    >
      <Line tone="muted">请使用该账号管理员的微信扫码授权，授权成功后自动写入微信身份</Line>
      <View
        role="img"
        aria-label="微信绑定二维码"
        className="min-h-50 min-w-50 items-center justify-center self-center overflow-hidden rounded-lg border border-line"
      >
        {url ? <QrCode value={url} size={200} quietZone={12} /> : <Spinner />}
      </View>
    </Dialog>
  )
}
