import { useRef, useState } from 'react'
import { ScrollView, useWindowDimensions, View } from 'react-native'
import { Control, EmptyState, IconButton, QuickSearch } from '@/console/kit'
import { Icon } from '@/core/ui/icon/icon'
import { Tag } from '@/core/ui/status-pill'
import { Text } from '@/core/ui/text'
import { isCustom, type TreeRow, treeRows } from './tier-rules'
import type { PricingRegionNode, RegionPricing } from './tier-types'

const LEVEL_ICONS = { province: 'map', city: 'city', county: 'location-dot' } as const

const ROW = 32
/** The height of what surrounds the tree: the drawer's head and foot, and the search field. */
const AROUND = 210
const SPARE_ROWS = 12

type Props = {
  roots: PricingRegionNode[]
  pricing: RegionPricing
  selectedId: number | undefined
  onSelect: (id: number) => void
  collapsed: number[]
  onCollapsed: (ids: number[]) => void
}

/** Only the rows near the window are drawn: there are over three thousand divisions. */
export function RegionTree(props: Props) {
  const { roots, pricing, selectedId, onSelect, collapsed, onCollapsed } = props
  const height = Math.max(320, useWindowDimensions().height - AROUND)
  const scroller = useRef<ScrollView>(null)
  const [search, setSearch] = useState('')
  const [topRow, setTopRow] = useState(0)
  const rows = treeRows(roots, search.trim(), collapsed)
  const first = Math.max(0, topRow - SPARE_ROWS)
  const drawn = rows.slice(first, topRow + Math.ceil(height / ROW) + SPARE_ROWS)

  function onSearch(text: string) {
    setSearch(text)
    setTopRow(0)
    scroller.current?.scrollTo({ y: 0, animated: false })
  }

  const toggle = (id: number) =>
    onCollapsed(collapsed.includes(id) ? collapsed.filter((one) => one !== id) : [...collapsed, id])

  return (
    <View className="w-72 gap-2">
      <QuickSearch placeholder="搜索省/市/县" value={search} onChange={onSearch} />
      <ScrollView
        ref={scroller}
        nestedScrollEnabled
        scrollEventThrottle={16}
        onScroll={({ nativeEvent }) => setTopRow(Math.floor(nativeEvent.contentOffset.y / ROW))}
        className="grow-0 rounded-md border border-line"
        contentContainerClassName="p-1"
        style={{ height }}
      >
        {rows.length === 0 && <EmptyState icon="map" title="无匹配区域" />}
        <View style={{ height: rows.length * ROW, paddingTop: first * ROW }}>
          {drawn.map(({ node, depth }) => (
            <TreeNode
              key={node.id}
              node={node}
              depth={depth}
              isCustom={isCustom(pricing, node.id)}
              isSelected={node.id === selectedId}
              isExpanded={!collapsed.includes(node.id)}
              onToggle={() => toggle(node.id)}
              onSelect={() => onSelect(node.id)}
            />
          ))}
        </View>
      </ScrollView>
    </View>
  )
}

type NodeProps = TreeRow & {
  isCustom: boolean
  isSelected: boolean
  isExpanded: boolean
  onToggle: () => void
  onSelect: () => void
}

function TreeNode({ node, depth, isCustom, isSelected, isExpanded, ...on }: NodeProps) {
  const { name, level, editable, children } = node
  const ink = isSelected ? 'font-medium text-brand' : isCustom ? 'font-medium' : 'text-muted'
  return (
    <View className="flex-row" style={{ height: ROW, paddingLeft: depth * 14 }}>
      <View className="w-8">
        {children?.length ? (
          <IconButton
            icon={isExpanded ? 'chevron-down' : 'chevron-right'}
            label={`${isExpanded ? '收起' : '展开'}${name}`}
            onPress={on.onToggle}
          />
        ) : null}
      </View>
      <Control
        label={[name, isCustom && '定制', !editable && '只读'].filter(Boolean).join(' ')}
        aria-current={isSelected}
        onPress={on.onSelect}
        className={`flex-1 flex-row items-center gap-1.5 rounded-md px-2 ${
          isSelected ? 'bg-brand-soft' : 'hover:bg-ink/5'
        }`}
      >
        <Icon
          name={LEVEL_ICONS[level]}
          tone={isCustom || isSelected ? 'brand' : 'muted'}
          size={12}
        />
        <Text numberOfLines={1} className={`flex-1 text-left text-caption ${ink}`}>
          {name}
        </Text>
        {isCustom && <Tag text="定制" tone="brand" />}
        {!editable && <Tag text="只读" tone="neutral" />}
      </Control>
    </View>
  )
}
