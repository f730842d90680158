import { useState } from 'react'
import { View } from 'react-native'
import { Button, Control, Grid, Inline, MenuButton, Notice } from '@/console/kit'
import { Icon } from '@/core/ui/icon/icon'
import { Text } from '@/core/ui/text'
import { useTone } from '@/core/ui/use-tone'
import { ALL_BLOCKS, BIZ_BLOCKS, type BizBlock } from '../biz-blocks'
import type { ItemRow } from '../catalog-types'
import { useRecalcOrderTools } from '../editor/use-recalc-order-tools'
import { useOpenDialog } from '../open-dialog'
import { useCatalogScope } from '../use-catalog-scope'
import { countsOf } from './item-row'

type Props = { rows: ItemRow[]; onBlock: (block: number) => void }

export function BlockOverview({ rows, onBlock }: Props) {
  const { isHqEditor, isReadonly } = useCatalogScope()
  const open = useOpenDialog()
  const recalc = useRecalcOrderTools()
  const [isExplained, setExplained] = useState(false)
  return (
    <>
      {isHqEditor || !isReadonly ? (
        <Inline apart>
          <View>
            {isHqEditor ? (
              <Button
                kind="text"
                icon="circle-info"
                label={isExplained ? '收起说明' : '查看说明'}
                onPress={() => setExplained(!isExplained)}
              />
            ) : null}
          </View>
          {isReadonly ? null : (
            <MenuButton
              label="⋯ 更多操作"
              entries={[
                isHqEditor && {
                  label: '批量授权城市',
                  onPress: () => open({ kind: 'batch-auth' }),
                },
                isHqEditor && {
                  label: '城市维度调价窗口',
                  onPress: () => open({ kind: 'city-pricing' }),
                },
                isHqEditor && { label: '调价审计', onPress: () => open({ kind: 'price-log' }) },
                isHqEditor && {
                  label: recalc.isBusy ? '重算中…' : '重算存量订单工具清单',
                  onPress: () => recalc.run(),
                },
                { label: '全部项目（含下架）平铺', onPress: () => onBlock(ALL_BLOCKS) },
              ]}
            />
          )}
        </Inline>
      ) : null}
      {isExplained ? <Notice>{EXPLANATION}</Notice> : null}
      <Grid least={280} most={3}>
        {BIZ_BLOCKS.map((block) => (
          <Tile
            key={block.key}
            block={block}
            rows={rows.filter(({ biz_block }) => Number(biz_block) === block.key)}
            onPress={() => onBlock(block.key)}
          />
        ))}
      </Grid>
    </>
  )
}

const EXPLANATION =
  '价格快照机制：调价后历史订单金额永久锁定不变，仅影响新订单。服务项同步到家端「全部服务」，' +
  '新增 / 删除 / 编辑 / 上下架后 3 秒内同步家属端。点击下方业务区块卡进入该区块服务列表。'

type TileProps = { block: BizBlock; rows: ItemRow[]; onPress: () => void }

function Tile({ block, rows, onPress }: TileProps) {
  const { bg } = useTone(block)
  const { all, on, off } = countsOf(rows)
  return (
    <Control
      label={`${block.name}，${all} 项，上架 ${on}，下架 ${off}`}
      onPress={onPress}
      className="grow flex-row gap-3 rounded-lg border border-line bg-surface p-4 hover:border-brand"
    >
      <View
        className="h-10 w-10 items-center justify-center rounded-lg"
        style={{ backgroundColor: bg }}
      >
        <Icon name={block.icon} tone={block.tone} size={18} />
      </View>
      <View className="flex-1 gap-0.5">
        <Text className="font-semibold">{block.name}</Text>
        <Text numberOfLines={2} className="text-small text-muted">
          {block.desc}
        </Text>
        <View className="mt-auto flex-row gap-4 pt-2">
          <Text className="text-caption font-semibold tabular-nums">{all} 项</Text>
          <Text className="text-caption text-success tabular-nums">上架 {on}</Text>
          <Text className="text-caption text-muted tabular-nums">下架 {off}</Text>
        </View>
      </View>
      <View className="justify-center">
        <Icon name="chevron-right" tone="muted" size={12} />
      </View>
    </Control>
  )
}
