import { View } from 'react-native'
import { fmtMoney } from '@/core/format/format'
import { Card } from '@/core/ui/card'
import { ChoiceBox } from '@/core/ui/choice-box'
import { Icon } from '@/core/ui/icon/icon'
import { Text } from '@/core/ui/text'
import type { PackageItem, ServicePackage } from '@/domain/catalog/service-package'
import { BookingSection, Hint } from '../checkout/booking-section'
import { PackageBadges } from './package-badges'
import type { Mode, Plan } from './package-plan'
import { minutesOf } from './package-texts'

type Props = { pack: ServicePackage; plan: Plan }

/** Shows what the package is, and what it costs as it is chosen now. */
export function PackageCard({ pack, plan }: Props) {
  const visits = plan.isMonthly ? `每周上门1次 · 共${plan.visits}次` : '单次上门服务'
  return (
    <Card className="gap-2">
      <PackageBadges {...pack} />
      <Text role="heading" className="text-title font-bold">
        {pack.local_name || pack.name}
      </Text>
      <Text className="text-headline font-bold text-price">¥{fmtMoney(plan.total)}</Text>
      {pack.description ? <Text>{pack.description}</Text> : null}
      <Text className="text-muted">
        合计总时长约{minutesOf(pack)}分钟 · {visits}
      </Text>
    </Card>
  )
}

type ModeProps = Props & { onChange: (mode: Mode) => void }

/** Lets the family choose between one visit and a month, where there is one. */
export function ModeChoice({ pack, plan, onChange }: ModeProps) {
  const { month, isMonthly } = plan
  if (!month) return null
  const choices = [
    { mode: 'single', title: '单次服务', text: `单次 ¥${fmtMoney(pack.price)}` },
    {
      mode: 'monthly',
      title: '包月',
      text: `¥${fmtMoney(month.price)}/期（共${month.visits}次）`,
    },
  ] as const
  return (
    <BookingSection title="订购方式">
      <View role="radiogroup" aria-label="订购方式" className="flex-row gap-2.5">
        {choices.map(({ mode, title, text }) => {
          const isChosen = isMonthly === (mode === 'monthly')
          return (
            <ChoiceBox
              key={mode}
              label={`${title}，${text}`}
              isChosen={isChosen}
              onPress={() => onChange(mode)}
              className="flex-1 items-center gap-0.5 px-2 py-3"
            >
              <Text className={`font-semibold ${isChosen ? 'text-brand' : ''}`}>{title}</Text>
              <Text className="text-center text-caption text-price">{text}</Text>
            </ChoiceBox>
          )
        })}
      </View>
      {isMonthly ? <Hint>包月一次性支付，按每次工单服务完成逐次分润结算</Hint> : null}
    </BookingSection>
  )
}

export function PackageItems({ pack, plan }: Props) {
  const { itemsSum, singlesTotal, visits, saving } = plan
  return (
    <BookingSection title="套餐包含服务">
      <Card className="gap-3.5">
        {pack.items.map((item) => (
          <ItemRow key={item.id} item={item} />
        ))}
        {saving > 0 ? (
          <Text className="rounded-xl bg-warning-soft px-3 py-2 text-warning">
            单次下单合计 ¥{fmtMoney(singlesTotal)}（¥{fmtMoney(itemsSum)}×{visits}次），包月立省 ¥
            {fmtMoney(saving)}
          </Text>
        ) : null}
        {plan.isOffSale ? (
          <Text role="alert" className="font-semibold text-danger">
            部分服务项已下架，该套餐暂不可购买
          </Text>
        ) : null}
      </Card>
    </BookingSection>
  )
}

const ItemRow = ({ item }: { item: PackageItem }) => (
  <View className="flex-row gap-3">
    <View className="h-9 w-9 items-center justify-center rounded-xl bg-brand-soft">
      <Icon name={item.isMedical ? 'staff-snake' : 'hand-holding-heart'} tone="brand" size={16} />
    </View>
    <View className="min-w-0 flex-1">
      <View className="flex-row items-baseline gap-3">
        <Text className="flex-1 font-semibold">{item.name}</Text>
        <Text className="text-caption text-price">单次 ¥{fmtMoney(item.price)}</Text>
      </View>
      <Text className="text-muted">
        单次约{item.durationMin}分钟 · 需{item.certType}
      </Text>
      {item.description ? <Hint>包含：{item.description}</Hint> : null}
    </View>
  </View>
)
