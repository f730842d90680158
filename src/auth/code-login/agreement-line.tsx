import { useState } from 'react'
import { Platform, View } from 'react-native'
import { Icon } from '@/core/ui/icon/icon'
import { Press } from '@/core/ui/press'
import { Spinner } from '@/core/ui/spinner'
import { ErrorLine } from '@/core/ui/state-views'
import { Text } from '@/core/ui/text'
import { AgreementViewerModal } from '../agreement-viewer-modal'
import type { useLoginFlow } from '../login-flow'

type Props = {
  flow: ReturnType<typeof useLoginFlow>
  /** Everything but the tick is there: it alone keeps the login waiting. */
  isMissing: boolean
}

/** One mark for all agreements, and only the mark gives consent; their names open the texts. */
export function AgreementLine({ flow, isMissing }: Props) {
  const { agreements, allAgreed, isLoading, setAllAgree } = flow
  const [openAt, setOpenAt] = useState<number | null>(null)
  const [isAsked, setAsked] = useState(false)
  const open = openAt === null ? undefined : agreements[openAt]

  function toggle() {
    setAsked(true)
    setAllAgree(!allAgreed)
  }

  if (flow.hasFailed) return <ErrorLine text="协议加载失败，请稍后重试" onRetry={flow.retry} />

  const ring = allAgreed
    ? 'border-brand bg-brand'
    : `bg-surface ${isMissing ? 'border-orange' : 'border-muted'}`
  return (
    <View className="flex-row items-start">
      <Press
        role="checkbox"
        label="阅读并同意登录协议"
        aria-checked={allAgreed}
        onPress={toggle}
        className="-ml-2 w-11 items-center justify-center"
      >
        {isAsked && isLoading ? (
          <Spinner />
        ) : (
          <View className={`size-5.5 items-center justify-center rounded-full border-2 ${ring}`}>
            {allAgreed ? <Icon name="check" tone="surface" size={12} /> : null}
          </View>
        )}
      </Press>
      <Text className="flex-1 py-[11px] text-muted">
        阅读并同意晴禾乐居
        {agreements.length === 0 && '《用户服务协议》和《个人信息保护政策》'}
        {agreements.map(({ agreementId, name }, at) => (
          <Text key={agreementId} className="text-brand" {...link(() => setOpenAt(at))}>
            {at > 0 && ' '}《{name}》
          </Text>
        ))}
        ，未注册手机号将自动注册
      </Text>
      <AgreementViewerModal
        visible={open !== undefined}
        name={open?.name ?? ''}
        versionNo={open?.versionNo ?? ''}
        summary={open?.summary ?? ''}
        content={open?.content ?? ''}
        onClose={() => setOpenAt(null)}
      />
    </View>
  )
}

/**
 * The properties of a text that can be pressed inside another. In browsers it takes clicks by
 * itself, but not the Enter key.
 */
const link = (onPress: () => void) => ({
  role: 'link' as const,
  onPress,
  ...(Platform.OS === 'web' && {
    onKeyDown: ({ key }: { key: string }) => {
      if (key === 'Enter') onPress()
    },
  }),
})
