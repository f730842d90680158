import { useState } from 'react'
import { Alert } from '@/core/dialogs/dialog-bus'
import { useAction } from '@/core/query/use-action'
import { useSafeRouter } from '@/core/router/safe-router'
import { Button } from '@/core/ui/button'
import { Text } from '@/core/ui/text'
import { reportCaregiverLocation } from '@/device/location/location-api'
import { askMicrophone } from '@/device/recorder/microphone-access'
import { primeSpeechOnce, speak } from '@/device/speech/local-speech'
import { runFaceVerification } from '../../verify/face-verification'
import { alertFailure } from '../failure-alert'
import { useVerifyRetry } from '../gates/use-verify-retry'
import { offerVerification } from '../gates/verify-gates'
import { expectRecording, startRecording } from './service-recording'
import { SheetTerms, StepSheet } from './step-sheet'
import { failToRecord, startService } from './trip-requests'
import { serviceOf } from './use-recording'
import type { Trip } from './use-trip'

/** Starts the service and its recording, once the elder and the family have heard of that. */
export function StartStep({ trip }: { trip: Trip }) {
  const { order, reloadOrder } = trip
  const router = useSafeRouter()
  const [isNoticeOpen, setNoticeOpen] = useState(false)

  async function start() {
    if (!(await askMicrophone())) {
      // She may give the order back now, and it is not her fault.
      void failToRecord(order.id).then(reloadOrder, () => {})
      return Alert.alert(
        '无法开始服务',
        '您拒绝了麦克风权限。全程录音是平台强制合规要求，拒绝权限将无法进入服务中状态，请前往系统设置开启麦克风权限。',
      )
    }
    await expectRecording(serviceOf(trip))
    await startService(order.id).catch(async (error) => {
      // The order tells whether only the answer was lost.
      if ((await reloadOrder())?.status !== 'in_service') throw error
    })
    await startRecording(serviceOf(trip))
    runFaceVerification('service_start', order.id).catch(() => {})
    void reportCaregiverLocation()
    setNoticeOpen(false)
    speak('打卡成功，已开始计时')
    await reloadOrder()
  }

  // The step reads the order itself, and is busy until the next one takes its place.
  const { run, isBusy } = useAction(start, {
    reload: false,
    failed(error) {
      if (offerVerification(error, router, { action: 'start', orderId: order.id }, ['face'])) return
      alertFailure('开始服务失败', error)
    },
  })

  function doStart() {
    primeSpeechOnce()
    void run()
  }

  useVerifyRetry(({ action, orderId }) => {
    if (action === 'start' && orderId === order.id) doStart()
  })

  return (
    <>
      <Button
        large
        icon="microphone"
        label="开始服务（录音锁死）"
        busy={isBusy}
        onPress={() => setNoticeOpen(true)}
      />
      {isNoticeOpen && (
        <StepSheet
          title="录音告知书"
          onClose={() => setNoticeOpen(false)}
          cancel={{ label: '暂不开始', testID: 'recording-notice-cancel' }}
          confirm={{
            label: isBusy ? '正在开始服务…' : '已告知老人及家属，开始录音服务',
            testID: 'recording-notice-confirm',
            busy: isBusy,
            onPress: doStart,
          }}
        >
          <Text className="text-lead">为保障服务质量与双方合法权益，本次服务将全程录音留证。</Text>
          <SheetTerms
            lines={[
              '一、录音仅用于服务质量核验、纠纷处理与安全追溯；',
              '二、录音文件加密存储，与本订单强绑定，平台质控中心与家属可在订单详情中核验；',
              '三、服务结束后录音自动停止并上传，任何人不得删除或篡改；',
              '四、如拒绝录音，本次服务将无法开始。',
            ]}
          />
          <Text className="font-semibold">
            请点击下方按钮前，向老人及家属口头告知上述内容并获得同意。
          </Text>
        </StepSheet>
      )}
    </>
  )
}
