import { View } from 'react-native'
import { Tag } from '@/core/ui/status-pill'
import type { ServicePackage } from '@/domain/catalog/service-package'
import { tagColors } from './package-texts'

type Props = Pick<ServicePackage, 'tag' | 'support_monthly'> & {
  /** Stands in for a tag that is not set. */
  untagged?: string
}

export function PackageBadges({ tag, support_monthly, untagged }: Props) {
  const { bg, color } = tagColors(tag)
  return (
    <View className="flex-row gap-1.5">
      {tag || untagged ? <Tag text={tag || untagged!} bg={bg} color={color} /> : null}
      {support_monthly ? <Tag text="支持包月" bg="#FEE2E2" color="#DC2626" /> : null}
    </View>
  )
}
