import { View } from 'react-native'
import { EmptyState, type Keyed, Line, Loaded, Notice, TableCard } from '@/console/kit'
import { useScreenQuery } from '@/core/query/use-screen-query'
import { NamedIcon } from '@/core/ui/icon/named-icon'
import { Tag } from '@/core/ui/status-pill'
import type { HousekeepingBlock } from '@/domain/catalog/housekeeping'
import { catalogSnapshot } from '../catalog-requests'
import type { ItemRow } from '../catalog-types'
import { HkBannerEditor } from '../housekeeping/hk-banner-editor'
import { useCatalogScope } from '../use-catalog-scope'
import { ItemTable } from './item-table'

type Props = {
  /** The items that match the search. */
  rows: ItemRow[]
  search: string
  highlighted?: Keyed
  onEditBlock: (block: HousekeepingBlock) => void
}

const NOTE =
  '家政服务专区与 APP 家政分类一一对应（家庭保洁 / 家电清洗 / 保姆月嫂 / 母婴护理 / 老人陪护 / ' +
  '居家维修 / 搬家服务 / 洗衣熨烫 / 开荒保洁）；分类名、图标、业务范围副标题、排序、显隐通过下方' +
  '「编辑分类」维护，改动 3 秒内同步 APP。'

/** The items of the housekeeping block, grouped as the family's zone shows them. */
export function HousekeepingGroups({ rows, search, highlighted, onEditBlock }: Props) {
  const { isHqEditor, isReadonly, hasHousekeeping } = useCatalogScope()
  const snapshot = useScreenQuery(catalogSnapshot)
  const ungrouped = rows.filter(({ hk_block }) => !hk_block)
  const onEdit = isHqEditor && !isReadonly ? onEditBlock : undefined
  return (
    <>
      <HkBannerEditor readonly={isReadonly || !hasHousekeeping} />
      <Notice tone="muted">{NOTE}</Notice>
      {/* An editor's rows come from the same answer, whose failure the tab has told already. */}
      <Loaded query={isHqEditor ? { ...snapshot, error: null } : snapshot}>
        {({ hkBlocks }) =>
          [...hkBlocks]
            .sort((a, b) => a.sort - b.sort)
            .map((block) => ({ block, rows: rows.filter((row) => row.hk_block === block.key) }))
            .filter((group) => !search || group.rows.length > 0)
            .map((group) => (
              <Group key={group.block.key} {...group} highlighted={highlighted} onEdit={onEdit} />
            ))
        }
      </Loaded>
      {ungrouped.length > 0 ? (
        <TableCard
          head={
            <>
              <Line strong>未分组</Line>
              <Line quiet tone="warning">
                请补充分类归属，未分组项在家属端家政专区不展示
              </Line>
            </>
          }
        >
          <ItemTable housekeeping label="未分组" rows={ungrouped} highlighted={highlighted} />
        </TableCard>
      ) : null}
      {rows.length === 0 ? (
        <TableCard>
          <EmptyState title={search ? `暂无匹配「${search}」的家政服务项` : '暂无家政服务项'} />
        </TableCard>
      ) : null}
    </>
  )
}

type GroupProps = {
  block: HousekeepingBlock
  rows: ItemRow[]
  highlighted?: Keyed
  onEdit?: Props['onEditBlock']
}

function Group({ block, rows, highlighted, onEdit }: GroupProps) {
  const { name, icon, subtitle, visible, item_count = rows.length } = block
  return (
    <TableCard
      actions={[onEdit && { label: '编辑分类', onPress: () => onEdit(block) }]}
      head={
        <>
          <NamedIcon name={icon} fallback="shapes" tone={visible ? 'navy' : 'faint'} size={16} />
          <Line strong>{name}</Line>
          {visible ? null : <Tag text="已隐藏" tone="neutral" />}
          {subtitle ? <Line quiet>{subtitle}</Line> : null}
          <View className="ml-auto flex-row gap-3 pr-2">
            <Line quiet>{item_count} 项</Line>
            <Line quiet tone="success">
              在架 {rows.filter(({ status }) => status === 'on').length} 项
            </Line>
          </View>
        </>
      }
    >
      {rows.length > 0 ? (
        <ItemTable housekeeping label={name} rows={rows} highlighted={highlighted} />
      ) : (
        <View className="border-t border-line px-4 py-3">
          <Line quiet>该分类暂无服务项，可在「家政服务管理」Tab 挂载</Line>
        </View>
      )}
    </TableCard>
  )
}
