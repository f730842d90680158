import { Loaded } from '@/console/kit'
import { useScreenQuery } from '@/core/query/use-screen-query'
import { catalogSnapshot, cityItems } from '../catalog-requests'
import type { ItemRow } from '../catalog-types'
import { useCatalogScope } from '../use-catalog-scope'
import { BlockOverview } from './block-overview'
import { ItemList, type ItemListProps } from './item-list'

type Props = Omit<ItemListProps, 'block' | 'rows' | 'onBack'> & {
  /** The open block. Without one the tab shows the overview of the blocks. */
  block: number | undefined
  onBlock: (block: number | undefined) => void
}

/** Headquarters gets the national catalogue, everybody else one city's rows of it. */
export function ItemsTab({ block, onBlock, ...list }: Props) {
  const { isNational } = useCatalogScope()
  const national = useScreenQuery({
    ...catalogSnapshot,
    select: ({ items }) => items,
    enabled: isNational,
  })
  const local = useScreenQuery({ ...cityItems, enabled: !isNational })
  return (
    <Loaded<ItemRow[]> query={isNational ? national : local}>
      {(rows) =>
        block === undefined ? (
          <BlockOverview rows={rows} onBlock={onBlock} />
        ) : (
          <ItemList {...list} block={block} rows={rows} onBack={() => onBlock(undefined)} />
        )
      }
    </Loaded>
  )
}
