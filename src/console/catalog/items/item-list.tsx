import { View } from 'react-native'
import { Button, EmptyState, type Keyed, Line, QuickSearch, TableCard } from '@/console/kit'
import { Text } from '@/core/ui/text'
import { CONSULT_BLOCK, HOUSEKEEPING_BLOCK } from '@/domain/catalog/biz-blocks'
import type { HousekeepingBlock } from '@/domain/catalog/housekeeping'
import { ALL_BLOCKS, BIZ_BLOCKS } from '../biz-blocks'
import type { ItemRow } from '../catalog-types'
import { ConsultSummary } from '../consult/consult-tab'
import { useOpenDialog } from '../open-dialog'
import { useCatalogScope } from '../use-catalog-scope'
import { HousekeepingGroups } from './housekeeping-groups'
import { countsOf, matching } from './item-row'
import { ItemTable } from './item-table'

export type ItemListProps = {
  block: number
  /** The items of all blocks. */
  rows: ItemRow[]
  search: string
  onSearch: (text: string) => void
  /** The row to point at. */
  highlighted?: Keyed
  onBack: () => void
  onConsultTab: () => void
  onEditHkBlock: (block: HousekeepingBlock) => void
}

export function ItemList(props: ItemListProps) {
  const { block, rows, search, onSearch, highlighted, onBack, onConsultTab, onEditHkBlock } = props
  const { isHqEditor, isReadonly } = useCatalogScope()
  const open = useOpenDialog()
  const isAll = block === ALL_BLOCKS
  const title = BIZ_BLOCKS.find(({ key }) => key === block)?.name ?? '全部项目（含下架）'
  const ofBlock = rows.filter(({ biz_block }) => isAll || Number(biz_block) === block)
  const { all, on, off } = countsOf(ofBlock)
  const found = matching(ofBlock, search)
  const nothing = found.length === 0 && (
    <TableCard>
      <EmptyState title={search ? '暂无匹配服务项' : '本区块暂无服务项'} />
    </TableCard>
  )

  return (
    <>
      <View className="flex-row flex-wrap items-center gap-x-4 gap-y-2">
        <Button icon="arrow-left" label="返回区块概览" onPress={onBack} />
        <View className="grow flex-row flex-wrap items-baseline gap-x-3">
          <Text role="heading" aria-level={2} className="font-semibold">
            {title}
          </Text>
          <Line quiet>{`${all} 项 · 上架 ${on} · 下架 ${off}`}</Line>
        </View>
        <QuickSearch
          placeholder={isAll ? '搜索全部服务名称' : '搜索本区块服务名称'}
          value={search}
          onChange={onSearch}
        />
        {isHqEditor && !isReadonly ? (
          <Button
            kind="primary"
            icon="plus"
            label={isAll ? '新增服务项' : '新增到本区块'}
            onPress={() => open({ kind: 'editor', block: isAll ? undefined : block })}
          />
        ) : null}
      </View>
      {block === HOUSEKEEPING_BLOCK ? (
        <HousekeepingGroups
          rows={found}
          search={search}
          highlighted={highlighted}
          onEditBlock={onEditHkBlock}
        />
      ) : (
        <>
          {found.length > 0 ? (
            <TableCard>
              <ItemTable label={title} rows={found} highlighted={highlighted} />
            </TableCard>
          ) : null}
          {isAll || block === CONSULT_BLOCK ? (
            <ConsultSummary instead={nothing} onManage={isAll ? onConsultTab : undefined} />
          ) : (
            nothing
          )}
        </>
      )}
    </>
  )
}
