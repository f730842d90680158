import { hasMall } from './has-mall'

const banner = (enabled?: boolean) => ({ type: 'mallBanner', enabled })

test.each<[string, object | undefined, boolean]>([
  ['no composition', undefined, false],
  ['a banner that says nothing', { blocks: { a: banner() } }, true],
  ['all banners off', { blocks: { a: banner(false), b: banner(false) } }, false],
  ['one of two on', { blocks: { a: banner(false), b: banner(true) } }, true],
  ['a banner that the order leaves out', { blockOrder: ['x'], blocks: { a: banner() } }, false],
])('%s', (_case, family, isOpen) => {
  expect(hasMall({ homeBlocks: { family } })).toBe(isOpen)
})
