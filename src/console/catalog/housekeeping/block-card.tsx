import { View } from 'react-native'
import { Button, Control, Line, TableCard, Toggle, useOpened } from '@/console/kit'
import { useAction } from '@/core/query/use-action'
import { NamedIcon } from '@/core/ui/icon/named-icon'
import { Spinner } from '@/core/ui/spinner'
import { Tag } from '@/core/ui/status-pill'
import { Text } from '@/core/ui/text'
import type { HousekeepingBlock } from '@/domain/catalog/housekeeping'
import type { ItemRow } from '../catalog-types'
import { MountDialog } from './block-dialogs'
import { updateBlock } from './housekeeping-requests'
import { useBlockOrder } from './use-block-order'
import { DRAG_STEP } from './zone-view'

type Props = {
  blocks: HousekeepingBlock[]
  items: ItemRow[]
  onEdit: (block: HousekeepingBlock | 'new') => void
}

/** The blocks in the zone's order, which dragging changes. */
export function BlockCard({ blocks, items, onEdit }: Props) {
  const { order, draggedKey, list, listProps, handleProps, ...reorder } = useBlockOrder(
    blocks.map(({ key }) => key),
  )
  const mounting = useOpened<HousekeepingBlock>()
  const toggle = useAction(
    ({ key, visible }: HousekeepingBlock) => updateBlock(key, { visible: !visible }),
    {
      perInput: true,
      done: (_, { name, visible }) => `区块「${name}」已${visible ? '隐藏' : '显示'}`,
      failed: { title: '操作失败', otherwise: '请稍后重试' },
    },
  )
  const isBusy = reorder.isBusy || toggle.isBusy
  const rows = order.flatMap((key) => blocks.find((block) => block.key === key) ?? [])

  return (
    <TableCard
      actions={[{ label: '+ 新增区块', onPress: () => onEdit('new') }]}
      head={
        <>
          <Line strong>家政区块管理</Line>
          <Line quiet>
            按住 ⠿
            上下拖拽调整区块顺序（家属端家政专区按此顺序展示）；「挂载」可批量设置区块下服务项；保存后
            ≤3 秒同步 APP
          </Line>
          <View className="w-4">{isBusy && <Spinner size={14} />}</View>
        </>
      }
    >
      <View
        ref={list}
        role="list"
        aria-label="家政区块"
        className={draggedKey ? 'web:cursor-grabbing web:select-none' : ''}
        {...listProps}
      >
        {rows.map((block) => (
          <View
            key={block.key}
            role="listitem"
            style={{ height: DRAG_STEP }}
            className={`flex-row items-center gap-2 border-t border-line pr-4 pl-2 ${
              block.key === draggedKey ? 'bg-brand-soft' : ''
            }`}
          >
            <Control
              label={`拖拽排序 ${block.name}`}
              accessibilityHint="也可按上下方向键"
              className="h-10 w-8 items-center justify-center rounded-md hover:bg-ink/10 web:cursor-grab web:touch-none web:select-none"
              {...handleProps(block.key)}
            >
              <Text className="text-lead text-muted">⠿</Text>
            </Control>
            <BlockName block={block} onPress={() => onEdit(block)} />
            <Button
              kind="text"
              label="挂载"
              disabled={isBusy}
              onPress={() => mounting.open(block)}
            />
            <Button kind="text" label="编辑" onPress={() => onEdit(block)} />
            <View>
              <Toggle
                label={`显示 ${block.name}`}
                text="显示"
                value={block.visible}
                onChange={() => toggle.run(block)}
              />
            </View>
          </View>
        ))}
      </View>
      {mounting.item && (
        <MountDialog block={mounting.item} items={items} onClose={mounting.close} />
      )}
    </TableCard>
  )
}

function BlockName({ block, onPress }: { block: HousekeepingBlock; onPress: () => void }) {
  const { key, name, icon, sort, visible, item_count = 0, item_on_count = 0 } = block
  return (
    <Control
      label={`编辑区块 ${name}`}
      onPress={onPress}
      className="flex-1 flex-row items-center gap-3 rounded-md px-2 py-1 hover:bg-ink/5"
    >
      <View className="w-5 items-center">
        <NamedIcon name={icon} fallback="shapes" tone={visible ? 'navy' : 'faint'} size={16} />
      </View>
      <View className="flex-1">
        <View className="flex-row items-center gap-2">
          <Text
            numberOfLines={1}
            className={`text-caption font-semibold ${visible ? '' : 'text-muted'}`}
          >
            {name}
          </Text>
          {visible ? null : <Tag text="已隐藏" tone="neutral" />}
        </View>
        <Text numberOfLines={1} className="text-small text-muted">
          {`排序 ${sort} · 挂载 ${item_count} 项 · 上架 ${item_on_count} · key: ${key}`}
        </Text>
      </View>
    </Control>
  )
}
