import { CORE_BLOCK_KEYS, DEFAULT_FAMILY_HOME, readFamilyHomeComposition } from './composition'

const block = (type: string, fields = {}) => ({ type, key: type, enabled: true, ...fields })

test.each<[string, unknown, string[]]>([
  ['no configuration', undefined, [...CORE_BLOCK_KEYS, 'articleSection']],
  ['a family part that is no record', { family: 'x' }, [...CORE_BLOCK_KEYS, 'articleSection']],
  [
    'the older form, which cannot leave a section out',
    { blockOrder: ['quickEntries'] },
    ['quickEntries', 'serviceGrid', 'comboBanner', 'experienceAds', 'mallBanner', 'articleSection'],
  ],
  [
    'blocks in an order of their own',
    {
      family: {
        blockOrder: ['mallBanner', 'carousel_1', 'mallBanner', 'toString', 7],
        blocks: { mallBanner: block('mallBanner'), carousel_1: block('carousel') },
      },
    },
    ['mallBanner', 'carousel_1'],
  ],
  [
    'blocks without an order',
    { family: { blockOrder: [], blocks: { carousel: block('carousel'), productList: null } } },
    [...CORE_BLOCK_KEYS, 'carousel'],
  ],
])('%s', (_case, homeBlocks, order) => {
  expect(readFamilyHomeComposition(homeBlocks).order).toEqual(order)
})

test('what a section leaves out has its default, its layout field by field', () => {
  const { core } = readFamilyHomeComposition({
    family: { blocks: { serviceGrid: { layout: { columns: 2 } }, comboBanner: { title: '组合' } } },
  })
  expect(core.serviceGrid.layout).toEqual({ ...DEFAULT_FAMILY_HOME.serviceGrid.layout, columns: 2 })
  expect(core.serviceGrid.items).toHaveLength(6)
  expect(core.comboBanner).toEqual({ ...DEFAULT_FAMILY_HOME.comboBanner, title: '组合' })
})
