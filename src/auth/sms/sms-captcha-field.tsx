import { View } from 'react-native'
import { Press } from '@/core/ui/press'
import { Spinner } from '@/core/ui/spinner'
import { Text, TextInput } from '@/core/ui/text'
import { CaptchaPicture } from './captcha-picture'

type Props = {
  svg?: string
  captcha: string
  onCaptchaChange: (text: string) => void
  onRefresh: () => void
  loading: boolean
}

const PICTURE = { width: 155, height: 38 }

export function SmsCaptchaField({ svg, captcha, onCaptchaChange, onRefresh, loading }: Props) {
  return (
    <View className="flex-row flex-wrap items-center gap-1">
      <TextInput
        aria-label="图形验证码"
        placeholder="图形验证码"
        value={captcha}
        onChangeText={onCaptchaChange}
        maxLength={6}
        inputMode="numeric"
        autoCapitalize="none"
        autoComplete="off"
        className="h-11 min-w-22 flex-1 rounded-lg border border-edge px-1.5 web:outline-none web:focus:border-brand"
      />
      <View className="flex-row items-center gap-1">
        <Press
          label="换一张图形验证码"
          onPress={onRefresh}
          disabled={loading}
          className="justify-center"
        >
          <View className="items-center justify-center overflow-hidden rounded-lg" style={PICTURE}>
            {svg ? (
              <CaptchaPicture svg={svg} {...PICTURE} />
            ) : (
              <View className="size-full items-center justify-center bg-page">
                {loading ? <Spinner /> : <Text className="text-brand">点击获取</Text>}
              </View>
            )}
          </View>
        </Press>
        <Press onPress={onRefresh} disabled={loading} className="justify-center">
          <Text className={`font-semibold text-brand ${loading ? 'opacity-45' : ''}`}>刷新</Text>
        </Press>
      </View>
    </View>
  )
}
