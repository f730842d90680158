import { useState } from 'react'
import { View } from 'react-native'
import { Alert } from '@/core/dialogs/dialog-bus'
import { useSafeRouter } from '@/core/router/safe-router'
import { Button } from '@/core/ui/button'
import { Card } from '@/core/ui/card'
import { Chips } from '@/core/ui/chips'
import { Gradually } from '@/core/ui/gradually'
import { Icon } from '@/core/ui/icon/icon'
import { SkeletonCards } from '@/core/ui/state-views'
import { Text } from '@/core/ui/text'
import type { CatalogItem } from '@/domain/catalog/catalog-item'
import { isActivityForm } from '@/family/catalog/category/combination-rules'
import { withItemToggled } from './booking-form'
import { BookingSection, Hint } from './booking-section'
import { ServiceChoice } from './service-choice'
import type { Booking } from './use-booking'

/** Asks what is being booked. A selection that came along stays folded up. */
export function ServicePicker({ booking }: { booking: Booking }) {
  const { form, picker, route } = booking
  const [isOpen, setIsOpen] = useState(route.itemIds.length === 0)
  const count = form.itemIds.length
  const isExpanded = isOpen || count === 0
  const title = picker.isTrial ? '选择服务' : '选择服务（可多选）'

  return (
    <BookingSection
      title={isExpanded ? title : `已选服务（${count}项）`}
      action={
        count > 0
          ? { label: isExpanded ? '收起' : '修改', onPress: () => setIsOpen(!isExpanded) }
          : undefined
      }
    >
      {picker.notice ? (
        <Text className="rounded-xl bg-warning-soft px-3 py-2 text-warning">{picker.notice}</Text>
      ) : null}
      <GoneServices booking={booking} />
      {isExpanded ? <ServiceList booking={booking} /> : <SelectedServices booking={booking} />}
    </BookingSection>
  )
}

/** Lets services be deselected that are gone: no list shows them. */
function GoneServices({ booking: { picker, isCatalogLoaded, setForm } }: { booking: Booking }) {
  const { goneIds } = picker
  if (!isCatalogLoaded || goneIds.length === 0) return null
  return (
    <View className="flex-row items-center gap-3">
      <Text className="flex-1 text-danger">
        {goneIds.length}项所选服务在当前城市已下架，移除后方可下单
      </Text>
      <Button
        small
        kind="soft"
        label="移除"
        onPress={() => setForm((last) => goneIds.reduce(withItemToggled, last))}
      />
    </View>
  )
}

function ServiceList({ booking }: { booking: Booking }) {
  const { form, setForm, change, picker, categories, isCatalogLoaded } = booking
  const listed = picker.categoriesOf(categories)
  const items = picker.itemsOf(form.categoryId)
  const router = useSafeRouter()
  const [firstCategoryId] = useState(form.categoryId)
  /**
   * Whether an item is not ordered home, as a community activity, which is signed up for by its
   * dates.
   */
  const isElsewhere = (item: CatalogItem) => isActivityForm(item) && !form.itemIds.includes(item.id)

  function toggleItem(item: CatalogItem) {
    const lock = picker.lockOf(item)
    if (lock) Alert.alert('不可同时选择', lock)
    else if (isElsewhere(item)) router.push('/family/activity', { itemId: item.id })
    else setForm((last) => withItemToggled(last, item.id))
  }

  if (!isCatalogLoaded) return <SkeletonCards count={1} />
  return (
    <>
      <View className="-mx-4">
        <Chips
          scroll
          label="服务分类"
          choices={listed.map(({ id, name }) => ({ key: id, label: name }))}
          value={form.categoryId}
          reveal={firstCategoryId}
          onChange={(categoryId) => change({ categoryId })}
        />
      </View>
      {picker.isNarrowed ? (
        <Hint>
          已选服务需单独/同组下单，其他分类与不可组合的服务已暂时隐藏；取消选中后自动恢复全部
        </Hint>
      ) : null}
      <Gradually first={8}>
        {items.map((item) => (
          <ServiceChoice
            key={item.id}
            item={item}
            isSelected={form.itemIds.includes(item.id)}
            isElsewhere={isElsewhere(item)}
            lock={picker.lockOf(item)}
            onPress={() => toggleItem(item)}
          />
        ))}
      </Gradually>
      {items.length === 0 ? <Hint>该分类暂无可下单的服务</Hint> : null}
    </>
  )
}

function SelectedServices({ booking }: { booking: Booking }) {
  const { picker, isCatalogLoaded } = booking
  if (!isCatalogLoaded) return <SkeletonCards count={1} />
  if (picker.selected.length === 0) return null
  return (
    <Card className="gap-3">
      {picker.selected.map(({ id, name, price }) => (
        <View key={id} className="flex-row items-center gap-2.5">
          <Icon name="circle-check" tone="brand" size={18} />
          <Text className="flex-1 font-semibold">{name}</Text>
          <Text className="font-semibold text-price">¥{price}</Text>
        </View>
      ))}
      <Hint>已带入所选服务，确认下方预约信息即可提交；点击「修改」可调整</Hint>
    </Card>
  )
}
