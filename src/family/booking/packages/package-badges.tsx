import { View } from 'react-native'
import { Text } from '@/core/ui/text'
import type { ServicePackage } from '@/family/catalog/service-package'
import { tagColors } from './package-texts'

type Props = Pick<ServicePackage, 'tag' | 'support_monthly'> & {
  /** Stands in for a tag that is not set. */
  untagged?: string
}

export function PackageBadges({ tag, support_monthly, untagged }: Props) {
  const { bg, color } = tagColors(tag)
  return (
    <View className="flex-row gap-1.5">
      {tag || untagged ? <Badge text={tag || untagged!} bg={bg} color={color} /> : null}
      {support_monthly ? <Badge text="支持包月" bg="#FEE2E2" color="#DC2626" /> : null}
    </View>
  )
}

const Badge = ({ text, bg, color }: { text: string; bg: string; color: string }) => (
  <View className="rounded-md px-2 py-0.5" style={{ backgroundColor: bg }}>
    <Text className="text-caption font-semibold" style={{ color }}>
      {text}
    </Text>
  </View>
)
