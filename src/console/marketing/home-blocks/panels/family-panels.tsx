import { ChoiceField, Line } from '@/console/kit'
import { safeArray } from '@/core/format/safe'
import { hasTile } from '@/domain/catalog/taxonomy'
import type { Id } from '@/domain/home/blocks/home-block'
import { AmountField, type PanelProps, PickerField, TextField, ToggleRow } from './controls'

const idsOnly = (ids?: Id[]) => safeArray(ids).map((id) => ({ id }))
const idAndName = ({ id, name }: { id: Id; name: string }) => ({ id, name })

/** The whole number that a text begins with; 0 without one. */
const leadingNumber = (text: string) => Number.parseInt(text.normalize('NFKC'), 10) || 0

export function ServiceGridPanel({ block, refData, onChange }: PanelProps<'serviceGrid'>) {
  return (
    <>
      <PickerField
        label="选择分类（多选）"
        hint="点击切换选中/取消；不选则展示全部分类"
        choices={refData.categories.filter(({ id }) => hasTile(id))}
        value={idsOnly(block.categoryIds)}
        entryOf={({ id }) => ({ id })}
        onChange={(picked) => onChange({ categoryIds: picked.map(({ id }) => id) })}
      />
      <ToggleRow
        label="首页「更多服务」入口"
        value={block.moreEntry}
        onChange={(moreEntry) => onChange({ moreEntry })}
      />
      <Line quiet>
        控制家属端首页「更多 ·
        家政服务专区」通栏入口的显示与隐藏；关闭后家属端刷新即隐藏，服务目录数据不受影响
      </Line>
    </>
  )
}

export function ComboBannerPanel({ block, refData, onChange }: PanelProps<'comboBanner'>) {
  return (
    <PickerField
      label="选择套餐（多选）"
      hint="展示在首页的套餐横幅下方，最多 3 个；当前城市未上架的不展示"
      choices={refData.packages}
      value={idsOnly(block.packageIds)}
      entryOf={({ id }) => ({ id })}
      // Older compositions have whole entries, which no app has ever shown.
      onChange={(picked) =>
        onChange({ packageIds: picked.map(({ id }) => id), packages: undefined })
      }
    />
  )
}

export function ArticleSectionPanel({ block, onChange }: PanelProps<'articleSection'>) {
  return (
    <>
      <TextField label="区块标题" value={block.title} onChange={(title) => onChange({ title })} />
      <AmountField
        label="文章数量上限"
        hint="0 表示按默认显示 6 篇；标题请使用通用栏目名（如「照护百科」），避免与具体文章重名。"
        value={block.limit ?? 6}
        onChange={(text) => onChange({ limit: Math.max(0, leadingNumber(text)) })}
      />
    </>
  )
}

export function PaidContentPanel({ block, onChange }: PanelProps<'paidContent'>) {
  return (
    <AmountField
      label="展示数量上限"
      hint="数据来自「付费内容管理」已上架课程（家属端可见），此处只控制展示条数；课程的定价/试看/封面请在付费内容管理维护"
      value={block.limit ?? 6}
      onChange={(text) => onChange({ limit: Math.max(1, leadingNumber(text) || 6) })}
    />
  )
}

const PRODUCT_STYLES = [
  { key: 'horizontal', label: '横向滑动' },
  { key: 'grid', label: '两列网格' },
] as const

export function ProductListPanel({ block, refData, onChange }: PanelProps<'productList'>) {
  return (
    <>
      <PickerField
        label="选择商品（多选）"
        choices={refData.products}
        value={block.products}
        entryOf={idAndName}
        onChange={(products) => onChange({ products })}
      />
      <ChoiceField
        label="展示样式"
        choices={PRODUCT_STYLES}
        value={block.layout}
        onChange={(layout) => onChange({ layout })}
      />
      <ToggleRow
        label="显示价格"
        value={block.showPrice}
        onChange={(showPrice) => onChange({ showPrice })}
      />
    </>
  )
}
