import {
  adLinkDestination,
  blockLinkDestination,
  type Destination,
  slotItemDestination,
} from './home-links'

type Expected = Destination | string | undefined
/** Gives what an alert says last, or the whole destination. */
const told = (to: Destination | undefined): Expected => (to && 'alert' in to ? to.alert[1] : to)

test.each<[string, string, Expected]>([
  ['category', '3', { path: '/family/category', params: { categoryId: 3 } }],
  ['category', 'service-item-15', { path: '/family/booking', params: { itemId: 15 } }],
  ['category', 'service-item-x', undefined],
  ['package', '4', { path: '/family/package', params: { id: 4 } }],
  ['mall', 'mall', { path: '/mall' }],
  ['coupon', '', { path: '/family/coupons', needsLogin: true }],
  ['page', 'mall', { path: '/mall' }],
  ['page', 'member', { path: '/family/member', needsLogin: true }],
  ['page', 'orders', { path: '/family/mall-orders', needsLogin: true }],
  ['page', 'family-article-detail?id=12', { path: '/family/article', params: { id: 12 } }],
  ['page', 'family-video-content?id=', undefined],
  ['page', 'toString', undefined],
  ['hall', 'hall', undefined],
])('a block link to %s %s', (type, value, to) => {
  expect(blockLinkDestination({ type, value, label: '' })).toEqual(to)
})

test.each<[Parameters<typeof adLinkDestination>[0], Expected]>([
  [null, undefined],
  [{ type: 'mall', value: 'mall', label: '' }, { path: '/mall' }],
  [
    '/family/category?categoryId=6&section=c5%2Dactivity&=x&q=%',
    { path: '/family/category', params: { categoryId: 6, section: 'c5-activity', q: '%' } },
  ],
  ['https://example.com/', undefined],
  ['//example.com/', undefined],
  ['javascript:alert(1)', undefined],
])('a quick entry to %p', (link, to) => {
  expect(adLinkDestination(link)).toEqual(to)
})

type Item = Parameters<typeof slotItemDestination>[0]
const custom = (jumpType: 'internal' | 'external', jumpTarget: string): Item => ({
  item_type: 'custom',
  custom_data: { jumpType, jumpTarget },
})

test.each<[string, Item, Expected]>([
  [
    'a business',
    { item_type: 'business', target_id: 'festival' },
    { path: '/family/category?categoryId=6&section=c5-festival%2Cc5-photo' },
  ],
  [
    'an unknown business',
    { item_type: 'business', target_id: 'constructor' },
    '该业务暂未开放，敬请期待',
  ],
  [
    'an article',
    { item_type: 'article', target_id: '1&x=2' },
    { path: '/family/article?id=1%26x%3D2' },
  ],
  [
    'a picture of a service',
    { item_type: 'image_ad', target_id: 'service:15', link_url: '/mall' },
    { path: '/family/booking?itemId=15' },
  ],
  [
    'a picture of a web page',
    { item_type: 'image_ad', target_id: 'service:15', link_url: 'https://example.com' },
    { webPage: 'https://example.com' },
  ],
  ['a picture that leads nowhere', { item_type: 'image_ad' }, '该广告暂未配置跳转'],
  ['a picture with a call', { item_type: 'image_ad', target_id: 'tel:110' }, undefined],
  [
    'a path that ads may not open',
    { item_type: 'link', link_url: '/hospital/orders' },
    '该链接指向的页面暂未开放，敬请期待',
  ],
  [
    'another host',
    { item_type: 'link', link_url: '//e.com' },
    '该链接指向的页面暂未开放，敬请期待',
  ],
  ['no path', { item_type: 'link', link_url: 'javascript:x' }, '链接格式不正确'],
  ['a composed ad', custom('internal', '/orders?tab=consult'), { path: '/orders?tab=consult' }],
  ['a composed ad with a bare path', custom('internal', 'mall'), { path: '/mall' }],
  ['a composed ad with a scheme', custom('internal', 'intent://x'), undefined],
  ['a composed ad to the web', custom('external', 'HTTPS://e.com'), { webPage: 'HTTPS://e.com' }],
  ['a composed ad to no web page', custom('external', 'tel:110'), '该广告链接格式不正确'],
])('%s', (_case, item, to) => {
  expect(told(slotItemDestination(item))).toEqual(to)
})
