import { buildDefaultBlock, getLibrary, uniqueBlockKey } from './block-library'

test.each([
  ['carousel', [], 'carousel'],
  ['carousel', ['carousel'], 'carousel_1'],
  ['carousel', ['carousel', 'carousel_1', 'carousel_3'], 'carousel_2'],
  ['carousel', ['carousel_1'], 'carousel'],
  ['carousel', ['Carousel'], 'carousel'],
])('a new %s beside %j is called %s', (base, taken, key) => {
  expect(uniqueBlockKey(base, taken)).toBe(key)
})

test('only the family end has the family blocks', () => {
  expect(getLibrary('family').map(({ type }) => type)).toContain('mallBanner')
  for (const end of ['caregiver', '', undefined]) {
    expect(getLibrary(end).map(({ type }) => type)).toContain('hallEntry')
  }
})

test('new blocks share nothing, and an unknown type has a title only', () => {
  const block = buildDefaultBlock('serviceGuarantee', 'serviceGuarantee')
  block.items!.pop()
  expect(buildDefaultBlock('serviceGuarantee', 'serviceGuarantee_1')).toMatchObject({
    key: 'serviceGuarantee_1',
    enabled: true,
    items: [{}, {}, {}, { title: '全国连锁' }],
  })
  for (const type of ['video', 'constructor']) {
    expect(buildDefaultBlock(type, 'x')).toEqual({ type, key: 'x', enabled: true, title: '' })
  }
})
