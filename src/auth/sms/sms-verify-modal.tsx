import { useIsFocused } from 'expo-router'
import { useEffect, useEffectEvent, useRef, useState } from 'react'
import { View } from 'react-native'
import { Entrance } from '@/core/overlay/entrance'
import { Overlay } from '@/core/overlay/overlay-host'
import { Icon } from '@/core/ui/icon/icon'
import { AvoidingScroll, KeyboardAvoid } from '@/core/ui/keyboard-avoid'
import { Press } from '@/core/ui/press'
import { Spinner } from '@/core/ui/spinner'
import { Text } from '@/core/ui/text'
import { palette } from '@/core/ui/theme'
import { SupportPhones } from '@/support/hotlines/hotlines'
import { CaptchaHeader } from './captcha-header'
import { SliderCaptchaField } from './slider-captcha-field'
import { SmsCaptchaField } from './sms-captcha-field'
import type { CaptchaResult } from './sms-requests'
import { useSliderCaptcha } from './use-slider-captcha'
import { useSmsCaptcha } from './use-sms-captcha'

type Props = {
  visible: boolean
  onClose: () => void
  /** Called once for each opening; the caller hides the modal. */
  onVerified: (result: CaptchaResult) => void
  defaultMode?: CaptchaResult['mode']
  title?: string
}

/**
 * Asks for a proof that a person is there: a slider puzzle, or a picture code for those who find
 * that easier. Every opening begins anew.
 */
export function SmsVerifyModal({ visible, ...props }: Props) {
  return visible ? <OpenModal {...props} /> : null
}

function OpenModal({
  onClose,
  onVerified,
  defaultMode = 'slider',
  title = '安全验证',
}: Omit<Props, 'visible'>) {
  const isFocused = useIsFocused()
  const [mode, setMode] = useState(defaultMode)
  const [needsHelp, setNeedsHelp] = useState(false)
  const slider = useSliderCaptcha()
  const picture = useSmsCaptcha()

  const isReported = useRef(false)
  const report = (result: CaptchaResult) => {
    if (isReported.current) return
    isReported.current = true
    onVerified(result)
  }

  const { verifiedId } = slider
  const reportSlider = useEffectEvent((captchaId: string) => report({ mode: 'slider', captchaId }))
  useEffect(() => {
    if (mode === 'slider' && verifiedId !== undefined) reportSlider(verifiedId)
  }, [mode, verifiedId])

  const fetchPicture = useEffectEvent(() => {
    if (!picture.svg && !picture.loading) void picture.refresh()
  })
  useEffect(() => {
    if (mode === 'image') fetchPicture()
  }, [mode])

  const closeControl = (
    <Press label="关闭验证" onPress={onClose} className="w-11 items-end justify-center">
      <View className="size-8 items-center justify-center rounded-full bg-page">
        <Icon name="xmark" size={16} tone="muted" />
      </View>
    </Press>
  )

  return (
    <Overlay
      layer="sheet"
      label={title}
      testID="sms-verify-modal"
      hidden={!isFocused}
      onClose={onClose}
    >
      <Entrance from="faded" style={{ flex: 1, backgroundColor: palette.scrim }}>
        <KeyboardAvoid>
          <AvoidingScroll
            contentContainerStyle={{
              flexGrow: 1,
              alignItems: 'center',
              justifyContent: 'center',
              padding: 12,
            }}
          >
            <View className="w-full max-w-[336px] gap-3">
              <View className="rounded-2xl bg-surface p-[18px]">
                {mode === 'slider' ? (
                  <SliderCaptchaField
                    key={slider.captchaId}
                    background={slider.background}
                    puzzle={slider.puzzle}
                    meta={slider.meta}
                    verified={verifiedId !== undefined}
                    loading={slider.loading}
                    onRefresh={slider.refresh}
                    onVerify={slider.verify}
                    onHelp={() => {
                      slider.refresh()
                      setNeedsHelp(true)
                    }}
                    headerRight={closeControl}
                  />
                ) : (
                  <View>
                    <CaptchaHeader title={title} hint="请输入图形验证码" right={closeControl} />
                    <SmsCaptchaField
                      svg={picture.svg}
                      captcha={picture.captcha}
                      onCaptchaChange={picture.setCaptcha}
                      onRefresh={() => void picture.refresh()}
                      loading={picture.loading}
                    />
                    <ConfirmButton
                      captchaId={picture.captchaId}
                      captcha={picture.captcha.trim()}
                      onConfirm={report}
                    />
                  </View>
                )}
              </View>
              <View className="flex-row items-center justify-between rounded-2xl bg-surface px-[18px]">
                <Press
                  label="切换验证方式"
                  onPress={() => setMode(mode === 'slider' ? 'image' : 'slider')}
                  className="shrink justify-center"
                >
                  <Text className="font-semibold text-brand">
                    {mode === 'slider' ? '看不清？切换到图形验证码' : '切换到滑动拼图验证'}
                  </Text>
                </Press>
                {slider.loading || picture.loading ? <Spinner size={16} /> : null}
              </View>
              {needsHelp ? (
                <View aria-live="polite">
                  <SupportPhones cityId={null} />
                </View>
              ) : null}
            </View>
          </AvoidingScroll>
        </KeyboardAvoid>
      </Entrance>
    </Overlay>
  )
}

type ConfirmProps = {
  captchaId?: string
  captcha: string
  onConfirm: (result: CaptchaResult) => void
}

function ConfirmButton({ captchaId, captcha, onConfirm }: ConfirmProps) {
  const isReady = captchaId !== undefined && captcha !== ''
  return (
    <Press
      label="确认图形验证码"
      disabled={!isReady}
      onPress={() => isReady && onConfirm({ mode: 'image', captchaId, captcha })}
      className={`mt-4 h-12 items-center justify-center rounded-full bg-brand ${
        isReady ? '' : 'opacity-45'
      }`}
    >
      <Text className="text-lead font-semibold text-surface">确认</Text>
    </Press>
  )
}
