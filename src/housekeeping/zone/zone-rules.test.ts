import type { AdSlotItem } from '@/domain/home/blocks/ad-slot'
import { badgeOf } from '../item-labels'
import { bannerTarget, historyWith, searchZone } from './zone-rules'

test('a search lists each item once, and only the first block that matches brings its items', () => {
  const items = [
    { id: 1, name: '深度保洁', sub_type: '保洁类', hk_block: 'a' },
    { id: 2, name: '擦窗', sub_type: '保洁类', hk_block: 'a' },
    { id: 3, name: '除螨', hk_block: 'a' },
    { id: 9, name: '打蜡', hk_block: 'a', sort: 2 },
    { id: 4, name: '收纳', hk_block: 'a', sort: 2 },
    { id: 5, name: '铲胶', hk_block: 'b' },
  ]
  const blocks = [
    { key: 'a', name: '家庭保洁' },
    { key: 'b', name: '开荒保洁' },
  ]
  const found = searchZone('保洁', items, blocks)
  expect(found.map(({ label, hits }) => [label, hits.map(({ id }) => id)])).toEqual([
    ['服务名称', [1]],
    ['分类 · 家庭保洁', [4, 9, 3]],
    ['服务标签', [2]],
  ])
})

test('the history keeps ten different terms', () => {
  expect(historyWith('b', ['a', 7, 'b'])).toEqual(['b', 'a'])
  expect(historyWith('x', [...'0123456789']).join('')).toBe('x012345678')
  expect(historyWith('x', { damaged: true })).toEqual(['x'])
})

const picture = (link_url: string): AdSlotItem => ({ item_type: 'image_ad', link_url })
const composed = (jumpType: 'internal' | 'external', jumpTarget: string): AdSlotItem => ({
  item_type: 'custom',
  custom_data: { jumpType, jumpTarget },
})

test.each([
  [
    picture('/family/hk-block?key=a%20b=c&name=&bad=%E4?x=1'),
    { path: '/family/hk-block', params: { key: 'a b' } },
  ],
  [picture('https://example.com'), undefined],
  [picture('/admin/orders'), undefined],
  [{ ...picture(''), target_id: 'service:7' }, { path: '/family/booking?itemId=7' }],
  [{ item_type: 'article', target_id: '2' } as AdSlotItem, { path: '/family/article?id=2' }],
  [composed('external', 'HTTPS://example.com'), { webPage: 'HTTPS://example.com' }],
  [composed('external', 'javascript:alert(1)'), undefined],
  [composed('internal', 'orders'), { path: '/orders' }],
  [composed('internal', 'https://example.com'), undefined],
  [composed('internal', '/orders'), undefined],
])('a banner %j leads to %j', (banner, target) => {
  expect(bannerTarget(banner)).toEqual(target)
})

test.each([
  [{ badge: 'new', is_hot: true }, '热门'],
  [{ badge: 'free_consult', created_at: '2026-04-29T09:00:00+08:00' }, '上新'],
  [{ badge: 'free_consult', created_at: '2026-04-24T09:00:00+08:00' }, '免费咨询'],
  [{ created_at: '昨天' }, undefined],
] as const)('the badge of %j is %s', (item, text) => {
  expect(badgeOf(item, Date.parse('2026-05-01T09:00:00+08:00'))?.text).toBe(text)
})
