import { View } from 'react-native'
import { Icon } from '@/core/ui/icon/icon'
import { NamedIcon } from '@/core/ui/icon/named-icon'
import { Press } from '@/core/ui/press'
import { Text } from '@/core/ui/text'
import type { CoreBlock } from '../composition'

type ComboProps = { block: CoreBlock<'comboBanner'>; onPress: () => void }

export function ComboBanner({ block, onPress }: ComboProps) {
  if (block.enabled === false) return null
  const title = block.title || '优选组合套餐'
  return (
    <View className="px-4 pt-3">
      <Press
        label={title}
        onPress={onPress}
        className="min-h-22 flex-row items-center gap-3 rounded-2xl bg-linear-to-r from-brand-deep to-brand px-4 py-2"
      >
        <Icon name="shield-halved" tone="warning-line" size={28} />
        <BannerTexts
          title={title}
          subtitle={block.subtitle || '一键打包照护服务 | 包月更省心'}
          className="text-white"
        />
        <View className="rounded-full bg-white px-3 py-1.5">
          <Text className="text-caption font-semibold text-brand">立即进入</Text>
        </View>
      </Press>
    </View>
  )
}

type MallProps = { block: CoreBlock<'mallBanner'>; onPress: () => void }

export function MallBanner({ block, onPress }: MallProps) {
  if (block.enabled === false) return null
  const title = block.title || '适老商城'
  return (
    <View className="px-4 pt-3">
      <Press
        label={title}
        onPress={onPress}
        className="min-h-22 flex-row items-center gap-3 rounded-2xl bg-surface px-4 py-2"
      >
        <View className="size-11 items-center justify-center rounded-xl bg-pink-soft">
          <NamedIcon name={block.icon} fallback="cart-shopping" tone="pink" size={20} />
        </View>
        <BannerTexts
          title={title}
          subtitle={block.subtitle || '健康监测 · 护理耗材 · 营养保健 · 生活辅具'}
        />
        <View className="rounded-full border border-brand px-3 py-1.5">
          <Text className="text-caption font-semibold text-brand">
            {block.buttonText || '进入商城'}
          </Text>
        </View>
      </Press>
    </View>
  )
}

type TextsProps = { title: string; subtitle: string; className?: string }

const BannerTexts = ({ title, subtitle, className = '' }: TextsProps) => (
  <View className="flex-1">
    <Text className={`text-lead font-bold ${className}`}>{title}</Text>
    <Text numberOfLines={3} className={`text-caption ${className || 'text-muted'}`}>
      {subtitle}
    </Text>
  </View>
)
