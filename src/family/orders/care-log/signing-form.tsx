import { useRef, useState } from 'react'
import { View } from 'react-native'
import { refusalText } from '@/core/api/api'
import { safeToast } from '@/core/toast/toast'
import { Button } from '@/core/ui/button'
import { Icon } from '@/core/ui/icon/icon'
import { Press } from '@/core/ui/press'
import { Text } from '@/core/ui/text'
import { useSending } from '@/core/use-sending'
import type { SignatureHandle } from '@/device/signature/signature-frame'
import { SignaturePad } from '@/device/signature/signature-pad'
import { useAuth } from '@/session/auth-context'
import { signCareLog } from './care-log-requests'

/** `onSigned` reads the log again: it then shows the signature in place of the form. */
type Props = { orderId: number; onSigned: () => Promise<unknown> }

export function SigningForm({ orderId, onSigned }: Props) {
  const { profile } = useAuth()
  const pad = useRef<SignatureHandle>(null)
  const [isAgreed, setAgreed] = useState(false)
  const [hasInk, setInk] = useState(false)
  const { isSending, send } = useSending()
  const isReady = isAgreed && hasInk

  async function submitSign() {
    const signature = await pad.current?.toDataURL()
    if (!signature) return safeToast('info', '请先手写签名')
    const signerName = String(profile?.realName || profile?.nickname || '').trim()
    try {
      await signCareLog(orderId, { signature, signerName, agreed: true })
    } catch (error) {
      const text = refusalText(error, '请稍后重试')
      return safeToast('error', '签字确认失败', text)
    }
    safeToast('success', '签字确认成功', '护理员与平台已同步可见')
    setAgreed(false)
    setInk(false)
    await onSigned()
  }

  return (
    <View className="gap-3">
      <View className="flex-row items-center justify-between">
        <Text className="font-semibold">家属手写签字</Text>
        {hasInk && !isSending ? (
          <Press reach={12} onPress={() => pad.current?.clear()}>
            <Text className="text-brand">清除重写</Text>
          </Press>
        ) : null}
      </View>
      <SignaturePad ref={pad} onInkChange={setInk} />
      <Press
        role="checkbox"
        testID="carelog-agree"
        aria-checked={isAgreed}
        onPress={() => setAgreed(!isAgreed)}
        className={`flex-row items-center gap-2.5 rounded-xl border px-3 ${
          isAgreed ? 'border-brand bg-brand-soft' : 'border-line bg-surface'
        }`}
      >
        <View
          className={`size-5.5 items-center justify-center rounded-md border-2 ${
            isAgreed ? 'border-brand bg-brand' : 'border-muted bg-surface'
          }`}
        >
          {isAgreed ? <Icon name="check" tone="surface" size={12} /> : null}
        </View>
        <Text className="flex-1">本人已确认上述服务记录</Text>
      </Press>
      <Button
        testID="carelog-submit"
        label="提交签字确认"
        disabled={!isReady}
        busy={isSending}
        onPress={() => void send(submitSign)}
      />
      <Text className="text-caption text-muted">
        签字仅用于本次护理日志的过程留痕，不阻断结算，不替代医保法定文书
      </Text>
    </View>
  )
}
