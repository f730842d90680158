import { useState } from 'react'
import { View } from 'react-native'
import {
  ALL,
  Button,
  Chips,
  EmptyState,
  FailureNotice,
  FilterBar,
  Inline,
  Line,
  Loaded,
  QuickSearch,
  TableCard,
} from '@/console/kit'
import { useScreenQuery } from '@/core/query/use-screen-query'
import { NamedIcon } from '@/core/ui/icon/named-icon'
import { Tag } from '@/core/ui/status-pill'
import { HOUSEKEEPING_BLOCK } from '@/domain/catalog/biz-blocks'
import type { HousekeepingBlock } from '@/domain/catalog/housekeeping'
import { catalogSnapshot } from '../catalog-requests'
import type { ItemRow } from '../catalog-types'
import { ItemTable } from '../items/item-table'
import { useOpenDialog } from '../open-dialog'
import { useCatalogScope } from '../use-catalog-scope'
import { BlockCard } from './block-card'
import { BlockDialog } from './block-dialogs'
import { hkSubcategories } from './housekeeping-requests'
import { SubcategoryCard } from './subcategory-card'
import { bySort, countOnSale, shownItems, type ZoneView, zoneItems, zoneSummary } from './zone-view'

type Props = {
  view: ZoneView
  onView: (view: ZoneView) => void
  /** The tab opens with this block's editor. */
  blockToEdit?: HousekeepingBlock
}

/** The housekeeping zone as headquarters arranges it, and as every account may browse it. */
export function HousekeepingTab({ view, onView, blockToEdit }: Props) {
  const { isHqEditor } = useCatalogScope()
  const open = useOpenDialog()
  const snapshot = useScreenQuery(catalogSnapshot)
  const subcategories = useScreenQuery(hkSubcategories)
  const [edited, setEdited] = useState<HousekeepingBlock | 'new' | undefined>(blockToEdit)
  const change = (changes: Partial<ZoneView>) => onView({ ...view, ...changes })
  // A renamed block would go on filtering, with no chip to show it.
  const subType = subcategories.data?.some(({ name }) => name === view.subType) ? view.subType : ''

  return (
    <>
      <FilterBar>
        <QuickSearch
          placeholder="按服务名称搜索家政服务项…"
          value={view.search}
          onChange={(search) => change({ search })}
        />
        {subcategories.data?.length ? (
          <Chips
            label="细分"
            choices={[
              { ...ALL, label: '全部细分' },
              ...subcategories.data.map(({ name, status, itemCount }) => ({
                key: name,
                label: status === 'off' ? `${name}（停用）` : name,
                count: itemCount,
              })),
            ]}
            value={subType}
            toggles
            onChange={(name) => change({ subType: name })}
          />
        ) : null}
        {isHqEditor ? null : <FailureNotice query={subcategories} />}
      </FilterBar>
      <Inline>
        {isHqEditor && (
          <Button
            kind="primary"
            label="+ 新增服务项"
            onPress={() => open({ kind: 'editor', block: HOUSEKEEPING_BLOCK })}
          />
        )}
        <Button label="城市维度调价窗口" onPress={() => open({ kind: 'city-pricing' })} />
        <Button label="调价审计" onPress={() => open({ kind: 'price-log' })} />
      </Inline>
      <Loaded query={snapshot}>
        {({ items: all, hkBlocks }) => {
          const items = zoneItems(all)
          const blocks = bySort(hkBlocks)
          return (
            <>
              <Inline apart>
                <Line tone="muted">{zoneSummary(items)}</Line>
                {isHqEditor && (
                  <Button
                    label={view.isManaging ? '收起区块管理' : '区块管理'}
                    icon={view.isManaging ? 'chevron-up' : 'chevron-down'}
                    onPress={() => change({ isManaging: !view.isManaging })}
                  />
                )}
              </Inline>
              {isHqEditor && view.isManaging && (
                <BlockCard blocks={blocks} items={items} onEdit={setEdited} />
              )}
              {isHqEditor && <SubcategoryCard query={subcategories} />}
              <Groups blocks={blocks} items={items} view={{ ...view, subType }} />
              {edited && (
                <BlockDialog
                  block={edited === 'new' ? undefined : edited}
                  nextSort={blocks.length + 1}
                  onClose={() => setEdited(undefined)}
                />
              )}
            </>
          )
        }}
      </Loaded>
    </>
  )
}

type GroupsProps = { blocks: HousekeepingBlock[]; items: ItemRow[]; view: ZoneView }

function Groups({ blocks, items, view }: GroupsProps) {
  const shown = shownItems(items, view)
  const ungrouped = shown.filter(({ hk_block }) => !hk_block)
  const isFiltered = view.search.trim() !== '' || view.subType !== ''
  return (
    <>
      {blocks.map((block) => {
        const rows = shown.filter(({ hk_block }) => hk_block === block.key)
        return isFiltered && rows.length === 0 ? null : (
          <Group key={block.key} block={block} rows={rows} />
        )
      })}
      {ungrouped.length > 0 && (
        <TableCard
          head={
            <>
              <Line strong>未分组</Line>
              <Line quiet tone="warning">
                请在「区块管理」中补充归属，未分组项在家属端家政专区不展示
              </Line>
            </>
          }
        >
          <ItemTable housekeeping label="未分组" rows={ungrouped} />
        </TableCard>
      )}
      {shown.length === 0 && (
        <TableCard>
          <EmptyState
            title={
              items.length === 0
                ? '暂无家政服务项目，点击上方「+ 新增服务项」创建'
                : `暂无匹配「${view.search}」的家政服务项`
            }
          />
        </TableCard>
      )}
    </>
  )
}

function Group({ block, rows }: { block: HousekeepingBlock; rows: ItemRow[] }) {
  const { name, icon, sort, visible } = block
  return (
    <TableCard
      head={
        <>
          <NamedIcon name={icon} fallback="shapes" tone={visible ? 'navy' : 'faint'} size={16} />
          <Line strong tone={visible ? 'ink' : 'muted'}>
            {name}
          </Line>
          <Line quiet>{`${countOnSale(rows)} 上架 · ${rows.length} 项 · 排序 ${sort}`}</Line>
          {visible ? null : <Tag text="已隐藏" tone="neutral" />}
        </>
      }
    >
      {rows.length > 0 ? (
        <ItemTable housekeeping label={name} rows={rows} />
      ) : (
        <View className="border-t border-line px-4 py-3">
          <Line quiet>该区块暂无服务项，可在「区块管理」中挂载</Line>
        </View>
      )}
    </TableCard>
  )
}
