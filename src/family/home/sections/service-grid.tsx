import { useWindowDimensions, View } from 'react-native'
import { Button } from '@/core/ui/button'
import { NamedIcon } from '@/core/ui/icon/named-icon'
import { Press } from '@/core/ui/press'
import { Skeleton } from '@/core/ui/state-views'
import { Text } from '@/core/ui/text'
import { useTone } from '@/core/ui/use-tone'
import { safeColor } from '@/domain/home/blocks/custom-ad/custom-ad'
import type { HomeContent } from '../home-content'
import { type GridTile, gridLayout, gridTiles, inRows } from './grid-tiles'
import { HomeSection } from './home-section'

type Props = {
  home: HomeContent
  onOpen: (categoryId: number) => void
  onRetry: () => void
}

/** The categories of services: the first thing that says what can be booked here. */
export function ServiceGrid({ home, onOpen, onRetry }: Props) {
  const block = home.composition.core.serviceGrid
  const { width } = useWindowDimensions()
  if (!block.enabled) return null

  const wanted = gridLayout(block)
  // A display that is set to show all of it larger has no room for three names side by side.
  const layout = width < 340 ? { ...wanted, columns: Math.min(2, wanted.columns) } : wanted
  const retry = { label: '加载失败，点击重试', onPress: onRetry, isWarning: true }
  // The tiles of the first moment are the platform's own: they need no answer.
  const isMissing = !home.hasItems && !home.isLoading
  const isOutdated = home.hasItems && home.itemsFailed
  return (
    <HomeSection title={block.title || '养老服务'} action={isOutdated ? retry : undefined}>
      {isMissing ? (
        <NoTiles {...layout} onRetry={onRetry} />
      ) : (
        <View style={{ gap: layout.gap }}>
          {inRows(gridTiles(block, home), layout.columns).map((row) => (
            <View key={row[0]!.key} className="flex-row" style={{ gap: layout.gap }}>
              {row.map((tile) => (
                <Tile key={tile.key} tile={tile} layout={layout} onOpen={onOpen} />
              ))}
              {Array.from({ length: layout.columns - row.length }, (_, rest) => (
                <View key={rest} className="flex-1" />
              ))}
            </View>
          ))}
        </View>
      )}
    </HomeSection>
  )
}

/** Whether the grid tells a failure, with a retry of its own. */
export const gridTellsFailure = ({ itemsFailed, composition: { order, core } }: HomeContent) =>
  itemsFailed && order.includes('serviceGrid') && Boolean(core.serviceGrid.enabled)

type Layout = ReturnType<typeof gridLayout>
type TileProps = { tile: GridTile; layout: Layout } & Pick<Props, 'onOpen'>

function Tile({ tile, layout: { isIconLeft, radius }, onOpen }: TileProps) {
  const { key, title, note, icon, colors, isEmpty } = tile
  const { bg, color } = useTone(tile)
  return (
    <View className="flex-1 overflow-hidden bg-surface" style={{ borderRadius: radius }}>
      <Press
        label={`${title}，${note}`}
        disabled={isEmpty}
        onPress={() => onOpen(Number(key))}
        className={`items-center px-1 ${isEmpty ? 'opacity-45' : ''} ${
          isIconLeft ? 'min-h-19 flex-row gap-2 pl-3' : 'min-h-30 gap-1 py-2.5'
        }`}
      >
        <View
          className="size-9 items-center justify-center rounded-xl"
          style={{ backgroundColor: safeColor(colors.bg, bg) }}
        >
          <NamedIcon
            name={icon}
            fallback="circle"
            size={20}
            color={safeColor(colors.color, color)}
          />
        </View>
        <View className={isIconLeft ? 'flex-1' : 'w-full items-center'}>
          <Text className={`font-semibold ${isIconLeft ? '' : 'text-center'}`}>{title}</Text>
          <Text
            numberOfLines={isIconLeft ? 1 : 2}
            className={`text-caption text-muted ${isIconLeft ? '' : 'text-center'}`}
          >
            {note}
          </Text>
        </View>
      </Press>
    </View>
  )
}

/** Stands in for the tiles, as high as they would be. */
function NoTiles({ columns, gap, onRetry }: Layout & Pick<Props, 'onRetry'>) {
  return (
    <View style={{ gap }}>
      {[1, 2].map((row) => (
        <View key={row} className="flex-row" style={{ gap }}>
          {Array.from({ length: columns }, (_, column) => (
            <View key={column} className="h-30 flex-1">
              <Skeleton className="h-full" />
            </View>
          ))}
        </View>
      ))}
      <View role="alert" className="absolute inset-0 items-center justify-center">
        <Button small kind="soft" icon="rotate" label="加载失败，点击重试" onPress={onRetry} />
      </View>
    </View>
  )
}
