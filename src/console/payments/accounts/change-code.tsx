import { useState } from 'react'
import { View } from 'react-native'
import { Button, Input, Line } from '@/console/kit'
import { inDialog } from '@/core/form/use-form'
import { CODE_MINUTES } from '@/core/limits'
import { useAction } from '@/core/query/use-action'
import { useCountdown } from '@/core/use-countdown'
import { sendChangeCode } from './account-requests'

/** The SMS code of one dialog. Only its form is checked here: the change itself proves it. */
export function useChangeCode(operatorPhone: string) {
  const [text, setText] = useState('')
  const [sent, setSent] = useState<{ devCode?: string }>()
  const countdown = useCountdown()
  const send = useAction(sendChangeCode, {
    reload: false,
    failed: { title: '发送失败', otherwise: '请稍后重试' },
    done: ({ maskPhone }) => ({
      title: '已发送',
      text: `验证码已发送至 ${maskPhone || operatorPhone}（${CODE_MINUTES} 分钟内有效）`,
    }),
    onDone({ devCode }) {
      setSent({ devCode })
      countdown.start()
    },
  })

  /** Goes on with a code that was sent and has six digits, or says what is missing. */
  function submit(goOn: () => unknown) {
    if (!sent) inDialog('请先发送验证码')
    else if (!/^\d{6}$/.test(text)) inDialog('请输入6位数字验证码')
    else goOn()
  }

  return { text, setText, devCode: sent?.devCode, countdown, send, submit }
}

export function CodeField({ code }: { code: ReturnType<typeof useChangeCode> }) {
  const { text, setText, devCode, countdown, send } = code
  return (
    <View className="gap-1.5">
      <View className="max-w-96 flex-row gap-2">
        <View className="flex-1">
          <Input
            label="短信验证码"
            placeholder="6位验证码"
            inputMode="numeric"
            autoComplete="one-time-code"
            maxLength={6}
            bare
            value={text}
            onChangeText={setText}
          />
        </View>
        <View className="w-28">
          <Button
            label={countdown.counting ? `${countdown.seconds}s` : '发送验证码'}
            busyLabel="发送中"
            busy={send.isBusy}
            disabled={countdown.counting}
            onPress={send.run}
          />
        </View>
      </View>
      {devCode ? <Line quiet>测试环境验证码：{devCode}</Line> : null}
    </View>
  )
}
