import { useState } from 'react'
import { View } from 'react-native'
import { isMobile } from '@/core/format/phone-number'
import { safeToast } from '@/core/toast/toast'
import { Button } from '@/core/ui/button'
import { Field } from '@/core/ui/field'
import { Sheet } from '@/core/ui/sheet'
import { Text } from '@/core/ui/text'
import { ResendLink } from './resend-link'

type Props = {
  /** Until when the account can be taken back; null hides the dialog. */
  deadline: string | null
  phone: string
  /** Seconds until the next code may be asked for. */
  seconds: number
  onSendCode: () => void
  reactivating: boolean
  onReactivate: (code: string) => void
  onClose: () => void
}

export function ReactivationDialog({ deadline, reactivating, onClose, ...props }: Props) {
  const close = () => {
    if (!reactivating) onClose()
  }
  return (
    <Sheet visible={deadline !== null} title="恢复账号" onClose={close}>
      <Form {...props} deadline={deadline} reactivating={reactivating} onClose={close} />
    </Sheet>
  )
}

function Form({
  deadline,
  phone,
  seconds,
  onSendCode,
  reactivating,
  onReactivate,
  onClose,
}: Props) {
  const [code, setCode] = useState('')

  function submit() {
    if (!isMobile(phone.trim())) return safeToast('error', '请输入正确的11位手机号')
    if (code.length !== 6) return safeToast('error', '请输入6位验证码')
    onReactivate(code)
  }

  return (
    <View className="gap-4 px-5">
      <Text>
        该账号已提交注销，冷静期至 {deadline || '——'}
        。验证手机号归属后可立即恢复登录，订单与档案都会保留。
      </Text>
      <Field label="手机号" value={phone} onChangeText={() => {}} editable={false} />
      <Field
        label="短信验证码"
        value={code}
        onChangeText={setCode}
        digits
        maxLength={6}
        placeholder="请输入6位验证码"
        keyboardType="number-pad"
        autoComplete="off"
        textContentType="none"
        suffix={<ResendLink seconds={seconds} text="发送验证码" onPress={onSendCode} />}
      />
      <View className="gap-2 pt-1">
        <Button label="确认恢复并登录" busy={reactivating} onPress={submit} />
        <Button label="暂不恢复" kind="plain" disabled={reactivating} onPress={onClose} />
      </View>
    </View>
  )
}
