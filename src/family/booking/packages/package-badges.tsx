import { View } from 'react-native'
import { Tag } from '@/core/ui/status-pill'
import type { ServicePackage } from '@/domain/catalog/service-package'
import { tagTone } from './package-texts'

type Props = Pick<ServicePackage, 'tag' | 'support_monthly'> & {
  /** Stands in for a tag that is not set. */
  untagged?: string
}

export function PackageBadges({ tag, support_monthly, untagged }: Props) {
  return (
    <View className="flex-row gap-1.5">
      {tag || untagged ? <Tag text={tag || untagged!} tone={tagTone(tag)} /> : null}
      {support_monthly ? <Tag text="支持包月" tone="danger" /> : null}
    </View>
  )
}
