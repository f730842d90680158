import { useEffect, useEffectEvent, useState } from 'react'
import { ScrollView, View } from 'react-native'
import { showAlert } from '@/core/dialogs/dialog-bus'
import { fmtYuan } from '@/core/format/format'
import { QueryView } from '@/core/query/query-view'
import { useAction } from '@/core/query/use-action'
import { usePull } from '@/core/query/use-pull'
import { useScreenQuery } from '@/core/query/use-screen-query'
import { useSafeRouter } from '@/core/router/safe-router'
import { BottomBar } from '@/core/ui/bottom-bar'
import { Button } from '@/core/ui/button'
import { Checkbox } from '@/core/ui/checkbox'
import { RefreshControl } from '@/core/ui/refresh-control'
import { Screen } from '@/core/ui/screen'
import { EmptyView } from '@/core/ui/state-views'
import { Text } from '@/core/ui/text'
import { useCityId, useIsCitySettled } from '@/device/city/service-city'
import { useCart } from '@/family/booking/cart/cart-context'
import { useAuth } from '@/session/auth-context'
import { GuestGate } from '@/session/guest-gate'
import { PageHeader } from '@/session/page-header'
import { SearchBox } from '../mall-parts'
import { useMallTab } from '../use-mall-tab'
import type { CartItem } from './cart-item'
import { cartItems, deleteItems, moveToFavorites, selectItems } from './cart-requests'
import { CartRow } from './cart-row'
import { sortCart } from './cart-rules'

const idsOf = (items: CartItem[]) => items.map(({ id }) => id)

export function FamilyCartScreen() {
  const { isTab } = useMallTab()
  const { token, isLoading } = useAuth()
  if (token) return <Cart key={token} isTab={isTab} />
  return <Screen>{isLoading ? null : <GuestGate role="family" />}</Screen>
}

function Cart({ isTab }: { isTab: boolean }) {
  const router = useSafeRouter()
  const query = useScreenQuery({ ...cartItems(useCityId()), enabled: useIsCitySettled() })
  const pull = usePull(query)
  const [search, setSearch] = useState('')
  /** The marked entries. There are marks, be it none, only while the cart is being edited. */
  const [marks, setMarks] = useState<number[]>()

  const { refreshCartCount } = useCart()
  const count = useEffectEvent(() => void refreshCartCount())
  useEffect(() => {
    if (query.dataUpdatedAt) count()
  }, [query.dataUpdatedAt])

  const { shown, selected, unusable, total } = sortCart(query.data ?? [], search)
  const ticked = marks ? shown.filter(({ id }) => marks.includes(id)) : selected
  const isAllTicked = shown.length > 0 && ticked.length === shown.length

  const selectAll = useAction(selectItems, { failed: '操作失败' })
  const remove = useAction(deleteItems, { failed: '操作失败' })
  const collect = useAction(moveToFavorites, {
    done: { title: '已完成', text: '已移入收藏' },
    failed: '操作失败',
  })
  const isBusy = remove.isBusy || collect.isBusy

  const withMarked = (run: (items: CartItem[]) => unknown, missing: string) => () =>
    ticked.length > 0 ? run(ticked) : showAlert('提示', missing)

  const row = (item: CartItem, isUsable: boolean) => {
    const isOn = !!marks?.includes(item.id)
    const mark = marks && {
      isOn,
      toggle: () => setMarks(isOn ? marks.filter((id) => id !== item.id) : [...marks, item.id]),
    }
    return <CartRow key={item.id} item={item} isUsable={isUsable} mark={mark} />
  }

  const hasItems = !!query.data?.length
  return (
    <Screen safeAreaEdges={['top', 'left', 'right']}>
      <PageHeader title="购物车" isTab={isTab}>
        <Button
          small
          kind="plain"
          label={marks ? '完成' : '编辑'}
          onPress={() => setMarks(marks ? undefined : [])}
        />
      </PageHeader>
      {hasItems && (
        <View className="flex-row px-4 pb-2">
          <SearchBox hint="搜索购物车内的商品" text={search} onType={setSearch} />
        </View>
      )}
      <ScrollView
        contentContainerClassName="gap-3 px-4 pt-1 pb-6"
        refreshControl={<RefreshControl {...pull} />}
      >
        <QueryView query={query}>
          {() =>
            hasItems ? (
              shown.map((item) => row(item, true))
            ) : (
              <EmptyView icon="cart-shopping" text="购物车还是空的">
                <Button label="去逛逛" onPress={() => router.navigate('/mall')} />
              </EmptyView>
            )
          }
        </QueryView>
        {search && hasItems && shown.length === 0 ? (
          <EmptyView icon="box-open" text="暂无相关商品" />
        ) : null}
        {unusable.length > 0 && (
          <View className="flex-row items-center justify-between">
            <Text role="heading" className="font-semibold text-muted">
              失效商品（{unusable.length}）
            </Text>
            <Button small kind="plain" label="清理失效" onPress={() => remove.run(unusable)} />
          </View>
        )}
        {unusable.map((item) => row(item, false))}
      </ScrollView>
      {hasItems && (
        <BottomBar className="flex-row items-center gap-2">
          <View className="w-17">
            <Checkbox
              label="全选"
              checked={isAllTicked}
              onChange={(isOn) =>
                marks
                  ? setMarks(isOn ? idsOf(shown) : [])
                  : void selectAll.run({ ids: idsOf(shown), selected: isOn })
              }
            />
          </View>
          {marks ? (
            <View className="flex-1 flex-row justify-end gap-2">
              <Button
                kind="soft"
                label="移入收藏"
                busy={collect.isBusy}
                disabled={isBusy}
                onPress={withMarked(collect.run, '请先勾选要移入收藏的商品')}
              />
              <Button
                kind="destructive"
                label="删除选中"
                disabled={isBusy}
                onPress={withMarked(remove.run, '请先勾选要删除的商品')}
              />
            </View>
          ) : (
            <>
              <View className="flex-1 flex-row flex-wrap items-baseline justify-end gap-x-1">
                <Text className="text-muted">合计</Text>
                <Text className="text-lead font-bold text-price">{fmtYuan(total)}</Text>
              </View>
              <Button
                label={`去结算(${selected.length})`}
                disabled={selected.length === 0}
                onPress={() =>
                  router.push('/family/mall-checkout', { mode: 'cart', cartIds: idsOf(selected) })
                }
              />
            </>
          )}
        </BottomBar>
      )}
    </Screen>
  )
}
