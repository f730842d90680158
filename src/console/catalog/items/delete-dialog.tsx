import { useEffect, useEffectEvent } from 'react'
import { View } from 'react-native'
import { Dialog, Line, Loading, Notice } from '@/console/kit'
import { usePageLink } from '@/console/shell'
import { failureText } from '@/core/api/api'
import { showAlert } from '@/core/dialogs/dialog-bus'
import { useAction } from '@/core/query/use-action'
import { useScreenQuery } from '@/core/query/use-screen-query'
import { Icon } from '@/core/ui/icon/icon'
import { deleteImpact, deleteItem } from '../catalog-requests'
import type { ItemDeleteImpact, ItemRow } from '../catalog-types'

export function DeleteDialog({ item, onClose }: { item: ItemRow; onClose: () => void }) {
  const remove = useAction(() => deleteItem(item.id), {
    done: { title: '删除成功', text: `「${item.name}」已删除，家属端已同步` },
    failed: '删除失败',
    onDone: onClose,
  })
  // The reload after the deletion must not ask about what is gone.
  const { data: impact, error } = useScreenQuery({
    ...deleteImpact(item.id),
    enabled: !remove.isBusy,
  })

  const giveUp = useEffectEvent(() => {
    onClose()
    void showAlert('查询失败', failureText(error, '请重试'))
  })
  const hasFailed = !impact && !!error
  useEffect(() => {
    if (hasFailed) giveUp()
  }, [hasFailed])

  return (
    <Dialog
      title="删除服务项"
      beside={<Icon name="trash-can" tone="danger" size={15} />}
      onClose={() => remove.isBusy || onClose()}
      actions={[
        { label: '取消', disabled: remove.isBusy, onPress: onClose },
        {
          label: '确认删除',
          busyLabel: '删除中…',
          kind: 'destructive',
          busy: remove.isBusy,
          disabled: !impact?.canDelete,
          onPress: remove.run,
        },
      ]}
    >
      <Line>
        {`确认删除「${item.name}」？删除后家属端 3 秒内不再展示该项；历史订单仍保留原名称与价格快照。`}
      </Line>
      {impact ? <Impact itemId={item.id} {...impact} /> : <Loading text="正在查询关联影响…" />}
    </Dialog>
  )
}

function Impact({ itemId, ...impact }: ItemDeleteImpact & { itemId: number }) {
  const orders = usePageLink()('/admin/orders', { of: `item-${itemId}` })
  const { activeOrderCount, regionPricingCount, cityConfigCount, packageRefs } = impact
  const isBooked = activeOrderCount > 0
  return (
    <>
      <View className="gap-2 rounded-md bg-muted-soft p-3">
        <Line>
          进行中订单：
          {isBooked ? (
            <Line strong tone="danger">
              {activeOrderCount} 笔（待支付/待接单/待上门/服务中）
            </Line>
          ) : (
            '无'
          )}
        </Line>
        <Line>{`区域定价引用：${regionPricingCount} 处 ｜ 城市配置引用：${cityConfigCount} 处`}</Line>
        <Line>套餐引用：{packageRefs?.map(({ name }) => name).join('、') || '无'}</Line>
      </View>
      {isBooked ? (
        <Notice tone="danger" action={orders && { label: '查看订单', ...orders }}>
          存在进行中的订单，无法删除
        </Notice>
      ) : null}
    </>
  )
}
