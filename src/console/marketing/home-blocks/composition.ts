import type { Versioned } from '@/core/api/api'
import { entryIn, safeArray, safeObject } from '@/core/format/safe'
import { buildDefaultBlock, uniqueBlockKey } from '@/domain/home/blocks/block-library'
import type {
  HomeBlock,
  HomeBlocksConfig,
  HomeBlocksEnd,
  HomeBlockType,
} from '@/domain/home/blocks/home-block'
import { switchedEntries } from '@/domain/home/blocks/switched-entries'

export type End = keyof HomeBlocksConfig

export const END_NAMES = { family: '家属端', caregiver: '护理端' } as const

function normalizeEnd(end: unknown): HomeBlocksEnd {
  const { blockOrder, blocks, blocksV2 } = safeObject(end)
  return {
    blockOrder: safeArray<string>(blockOrder),
    blocks: safeObject(blocks) as HomeBlocksEnd['blocks'],
    blocksV2,
  }
}

export type Composition = Versioned<HomeBlocksConfig>

type Read = ReturnType<typeof compositionOf>

/** Whose homes a save changes. `city` is the one that is worked for; without it, the whole country. */
export function reachText({ source, ownHomes }: Omit<Read, 'blocks'>, city?: string) {
  if (city && source === 'city') return `这里是${city}自己的首页：保存后只改变${city}`
  if (city) return `${city}目前跟随全局首页：保存后${city}改用自己的首页，其他城市不变`
  const others = ownHomes.length > 0 ? `；${ownHomes.join('、')}有自己的首页，不随之改变` : ''
  return `这里是全局首页：保存后全国一起改变${others}`
}

/** The composition in an answer. One without `blocks` is the composition itself. */
export function compositionOf(answer: {
  blocks?: unknown
  source?: unknown
  version?: string
  own_homes?: unknown
}) {
  const ends: unknown = answer.blocks ?? answer
  const { family, caregiver } = safeObject(ends)
  const blocks: Composition = {
    family: normalizeEnd(family),
    caregiver: normalizeEnd(caregiver),
    version: answer.version,
  }
  return {
    blocks,
    source: answer.source === 'city' ? 'city' : 'global',
    /** The cities whose homes do not follow the global one. */
    ownHomes: safeArray<string>(answer.own_homes),
  }
}

/** The blocks from top to bottom. A key of the order that names no block is passed over. */
export const listedBlocks = ({ blockOrder, blocks }: HomeBlocksEnd) =>
  blockOrder.flatMap((key) => {
    const block = entryIn(blocks, key)
    return block ? [{ key, block }] : []
  })

export function withNewBlock(page: HomeBlocksEnd, type: HomeBlockType) {
  const key = uniqueBlockKey(type, Object.keys(page.blocks))
  const blockOrder = [...page.blockOrder.filter((one) => one !== key), key]
  const block = buildDefaultBlock(type, key)
  // Once deleted, they could not come back. Phones read the first such block alone.
  if (block.key === 'quickEntries') Object.assign(block, { items: switchedEntries() })
  const blocks = { ...page.blocks, [key]: block }
  return { key, page: { ...page, blockOrder, blocks } }
}

export function withoutBlock(page: HomeBlocksEnd, key: string): HomeBlocksEnd {
  const { [key]: _, ...blocks } = page.blocks
  return { ...page, blockOrder: page.blockOrder.filter((one) => one !== key), blocks }
}

/** The page after a block has changed places with the one that is listed above or below it. */
export function withMovedBlock(page: HomeBlocksEnd, key: string, step: -1 | 1): HomeBlocksEnd {
  const keys = listedBlocks(page).map((one) => one.key)
  const other = keys[keys.indexOf(key) + step]
  if (other === undefined) return page
  const swapped = (one: string) => (one === key ? other : one === other ? key : one)
  return { ...page, blockOrder: page.blockOrder.map(swapped) }
}

export const withPatch = (page: HomeBlocksEnd, key: string, patch: object): HomeBlocksEnd => ({
  ...page,
  blocks: { ...page.blocks, [key]: { ...page.blocks[key], ...patch } as HomeBlock },
})
