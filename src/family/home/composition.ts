import { safeArray, safeObject } from '@/core/format/safe'
import { HOME_GRIDS } from '@/domain/catalog/taxonomy'
import { buildDefaultBlock } from '@/domain/home/blocks/block-library'
import type { HomeBlock } from '@/domain/home/blocks/home-block'

/** The sections that the family home draws itself, in their usual order. */
export const CORE_BLOCK_KEYS = [
  'serviceGrid',
  'comboBanner',
  'experienceAds',
  'quickEntries',
  'mallBanner',
] as const

type CoreBlockKey = (typeof CORE_BLOCK_KEYS)[number]

/** The types of block that the family home leaves to the block library. */
const FAMILY_EXTRA_BLOCK_TYPES = [
  'carousel',
  'productList',
  'serviceGuarantee',
  'articleSection',
  'paidContent',
] as const

export type CoreBlock<Key extends CoreBlockKey> = Omit<HomeBlock<Key>, 'type' | 'key'>

export interface FamilyHomeComposition {
  core: { [Key in CoreBlockKey]: CoreBlock<Key> } & { blockOrder: string[] }
  extras: Record<string, HomeBlock>
  /**
   * Whether the blocks are written as those of one app, not in the older form that holds them all
   * side by side.
   */
  isNewShape: boolean
  /** The keys of what to draw, top to bottom. */
  order: string[]
}

export const DEFAULT_FAMILY_HOME: FamilyHomeComposition['core'] = {
  blockOrder: [...CORE_BLOCK_KEYS],
  serviceGrid: {
    enabled: true,
    title: '服务分类',
    layout: { columns: 3, iconPosition: 'top', cardRadius: 16, gap: 10 },
    items: HOME_GRIDS.map(({ desc, ...tile }) => ({ ...tile, subtitle: desc, enabled: true })),
  },
  comboBanner: {
    enabled: true,
    title: '优选组合套餐',
    subtitle: '一键打包照护服务 ｜ 包月更省心',
  },
  experienceAds: { enabled: true },
  quickEntries: { enabled: true, title: '优选套餐', items: [] },
  mallBanner: {
    enabled: true,
    title: '适老商城',
    subtitle: '健康监测 · 护理耗材 · 营养保健 · 生活辅具',
    link: '/mall',
    icon: 'cart-shopping',
  },
}

export const isCoreKey = (key: string): key is CoreBlockKey =>
  (CORE_BLOCK_KEYS as readonly string[]).includes(key)

/** Whether a key names a block that the library draws on the family home. */
export const isFamilyNewKey = (key: string) =>
  FAMILY_EXTRA_BLOCK_TYPES.some((type) => key === type || key.startsWith(`${type}_`))

const isRecord = (value: unknown) => typeof value === 'object' && value !== null

/** What the family home is made of, from the `homeBlocks` of the site configuration. */
export function readFamilyHomeComposition(homeBlocks: unknown): FamilyHomeComposition {
  const family = safeObject(safeObject(homeBlocks).family)
  const isNewShape = isRecord(family.blocks)
  const source = isNewShape
    ? { ...safeObject(family.blocks), blockOrder: family.blockOrder }
    : safeObject(homeBlocks)

  const extras = Object.fromEntries(
    Object.entries(source).filter(
      ([key, block]) => key !== 'blockOrder' && !isCoreKey(key) && isRecord(block),
    ),
  ) as Record<string, HomeBlock>
  if (!isNewShape && !Object.hasOwn(extras, 'articleSection')) {
    extras.articleSection = buildDefaultBlock('articleSection', 'articleSection')
  }

  const core = readCore(source)
  const listed = core.blockOrder.filter((key) => isCoreKey(key) || isFamilyNewKey(key))
  // The older form could only switch a section off, not leave it out.
  const unlisted = isNewShape ? [] : CORE_BLOCK_KEYS
  const order = [...new Set([...listed, ...unlisted, ...Object.keys(extras)])]
  return { core, extras, isNewShape, order }
}

/**
 * Reads the sections that the home draws itself. Every field that the configuration lacks has its
 * default.
 */
function readCore(source: Record<string, unknown>): FamilyHomeComposition['core'] {
  const overlaid = Object.fromEntries(
    CORE_BLOCK_KEYS.map((key) => [
      key,
      { ...DEFAULT_FAMILY_HOME[key], ...safeObject(source[key]) },
    ]),
  ) as Omit<FamilyHomeComposition['core'], 'blockOrder'>
  const { serviceGrid } = overlaid
  const order = source.blockOrder
  return {
    ...overlaid,
    serviceGrid: {
      ...serviceGrid,
      // What the console picks there is for its preview: the tiles keep their words.
      items: safeArray(serviceGrid.items).some((entry) => entry?.key)
        ? serviceGrid.items
        : DEFAULT_FAMILY_HOME.serviceGrid.items,
      layout: { ...DEFAULT_FAMILY_HOME.serviceGrid.layout, ...safeObject(serviceGrid.layout) },
    },
    blockOrder:
      Array.isArray(order) && order.length > 0
        ? order.filter((key) => typeof key === 'string')
        : DEFAULT_FAMILY_HOME.blockOrder,
  }
}
