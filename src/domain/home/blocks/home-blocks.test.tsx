/*
 * Renders home blocks through `renderHomeBlock` and checks what they show for given data and which
 * link a tap hands over. `show` mounts the blocks in a router and waits for those that load late.
 * Links that reach `onNavigate` are collected in `followed`, from which `tap` reads the latest.
 * Many cases turn on gaps in the input: missing data, unknown keys, zero prices and odd limits.
 */
import { act, fireEvent, screen } from '@testing-library/react-native'
import { renderRouter } from 'expo-router/testing-library'
import { Fragment } from 'react'
import { View } from 'react-native'
import { buildDefaultBlock, getLibrary } from './block-library'
import { isSoldOut } from './block-rules'
import type { HomeBlock, HomeBlockLink, HomeBlockType } from './home-block'
import type { HomeBlockData } from './home-block-data'
import { renderHomeBlock } from './home-blocks'

/**
 * Omit is applied to one block type at a time. On the union itself it would keep just the fields
 * that all types share.
 */
type Unkeyed = { [Type in HomeBlockType]: Omit<HomeBlock<Type>, 'key'> }[HomeBlockType]

let followed: HomeBlockLink[]
// A fresh list for each test, as `tap` would otherwise return a link that an earlier test had
// followed.
beforeEach(() => {
  followed = []
})

/** Shows a page that holds the blocks. */
async function show(blocks: Unkeyed[], data: HomeBlockData = {}, preview = false) {
  // The index serves as the key, but it is spread first, so a block that brings its own key keeps
  // that one.
  renderRouter({
    index: () => (
      <View>
        {blocks.map((block, index) => (
          <Fragment key={index}>
            {renderHomeBlock({
              block: { key: String(index), ...block } as HomeBlock,
              data,
              preview,
              onNavigate: (link) => followed.push(link),
            })}
          </Fragment>
        ))}
      </View>
    ),
  })
  // Some blocks have a script of their own.
  await act(async () => {})
}

/**
 * Returns the latest link followed in this test, not necessarily one from this tap: where the tap
 * leads nowhere, the previous link comes back, or undefined if there was none.
 */
const tap = (text: string | RegExp) => {
  fireEvent.press(screen.getByText(text))
  return followed.at(-1)
}
/**
 * Object keys are strings, so id 5 is stored under "5" and both 5 and "5" find it.
 */
const byId = <Entry extends { id: number }>(entries: Entry[]) =>
  Object.fromEntries(entries.map((entry) => [entry.id, entry]))

test('what is switched off, missing or unknown draws nothing', () => {
  const draw = (block?: unknown) => renderHomeBlock({ block: block as HomeBlock, data: {} })
  expect(draw()).toBeNull()
  expect(draw({ type: 'blank', key: 'blank', enabled: false })).toBeNull()
  // Every plain object inherits "constructor", so a bare lookup by type would find something here.
  expect(draw({ type: 'constructor', key: 'constructor' })).toBeNull()
  expect(draw({ type: 'blank', key: 'blank' })).not.toBeNull()
})

test.each(['family', 'caregiver'])(
  'every new block of the %s end can be looked at only',
  async (end) => {
    await show(
      getLibrary(end).map(({ type }) => buildDefaultBlock(type, type)),
      { stats: { balance: 0 }, hotServices: [{ id: 1, kind: 'item', name: '助浴', price: 168 }] },
      true,
    )
    // Presses whatever can be pressed; the query form accepts an end that has no buttons.
    for (const button of screen.queryAllByRole('button')) fireEvent.press(button)
    expect(followed).toEqual([])
    // One text per end proves that the blocks were drawn, so that an empty `followed` does not
    // merely come from an empty page.
    expect(screen.getByText(end === 'family' ? '未配置轮播图' : '可提现余额')).toBeOnTheScreen()
  },
)

test('grids, packages and products show what was picked, as the page has it now', async () => {
  const services = Array.from({ length: 10 }, (_, at) => ({ id: at + 1, name: `服务${at + 1}` }))
  await show(
    [
      { type: 'serviceGrid', categoryIds: [99, ...services.map(({ id }) => id)] },
      { type: 'serviceGrid', categoryIds: [], items: [{ id: 71, name: '已下架' }, { id: 1 }] },
      { type: 'comboBanner', packages: [{ id: 3, name: '旧套餐名' }] },
      { type: 'productList', productIds: ['5'], showPrice: false },
      { type: 'productList', productIds: [5], layout: 'grid' },
    ],
    {
      categories: byId(services),
      packages: byId([{ id: 3, name: '安心套餐', monthly_price: 0, price: 228 }]),
      products: byId([{ id: 5, name: '轮椅', price: '598.00' }]),
    },
  )
  // Id 99 is not in the catalogue and drops out, then the first grid stops at eight of the ten
  // services. The second has no `categoryIds` and falls back to `items`, where 71 is gone and 1
  // takes its name from the catalogue.
  expect(screen.getAllByText(/^服务\d+$/).map(({ props }) => props.children)).toEqual([
    ...services.slice(0, 8).map(({ name }) => name),
    '服务1',
  ])
  expect(screen.queryByText('已下架')).toBeNull()
  // The name comes from the loaded package and not from the one stored in the block, and the
  // numeric id becomes a string.
  expect(tap('安心套餐')).toEqual({ type: 'package', value: '3', label: '安心套餐' })
  // A monthly price of 0 counts as set, so it wins over the price of 228.
  expect(screen.getByText('¥0')).toBeOnTheScreen()
  // The ids "5" and 5 find the same product; the price shows once because the first list switches
  // it off.
  expect(screen.getAllByText('轮椅')).toHaveLength(2)
  expect(screen.getAllByText('¥598.00')).toHaveLength(1)
})

// Sold out needs a pick and loaded products of which none match. Picking 9 with only 5 loaded is
// sold out, [9, 5] is not, and without `products` the answer stays false because nothing is known
// yet.
test.each<[string, object, HomeBlockData, boolean]>([
  [
    'all gone',
    { products: [{ id: 9, name: '礼盒' }] },
    { products: byId([{ id: 5, name: '轮椅' }]) },
    true,
  ],
  ['one left', { productIds: [9, 5] }, { products: byId([{ id: 5, name: '轮椅' }]) }, false],
  ['nothing read yet', { products: [{ id: 9, name: '礼盒' }] }, {}, false],
  ['nothing picked', {}, { products: byId([{ id: 5, name: '轮椅' }]) }, false],
])('a block of goods, %s', (_, picked, data, expected) => {
  const block = { type: 'productList', key: 'a', ...picked } as HomeBlock
  expect(isSoldOut(block, data)).toBe(expected)
})

test('quick entries, hot services and ads hand over their links', async () => {
  const link = { type: 'member', value: 'member', label: '会员' }
  await show(
    [
      { type: 'quickEntries', items: [{ title: '会员中心', link }, { title: '还没有链接' }] },
      { type: 'quickEntries', hotEnabled: false },
      { type: 'experienceAds' },
    ],
    {
      hotServices: [
        { id: 4, kind: 'package', name: '体验套餐', price: 149 },
        { id: 7, kind: 'item', name: '陪诊', price: 260 },
      ],
      ads: [
        {
          slot_code: 'a',
          title: '广告',
          items: [{ item_type: 'link', link_url: '/family/packages' }, { item_type: 'link' }],
        },
        { slot_code: 'b', items: [] },
      ],
    },
  )
  expect(tap('会员中心')).toEqual(link)
  // An entry without a link hands over nothing, so `tap` gives the earlier link again; the count
  // of one below confirms it.
  expect(tap('还没有链接')).toEqual(link)
  expect(followed).toHaveLength(1)
  expect(tap('体验套餐')).toMatchObject({ type: 'package', value: '4' })
  // A single service travels as a category with a prefixed value, unlike a package, which hands
  // over its bare id.
  expect(tap('陪诊')).toMatchObject({ type: 'category', value: 'service-item-7' })
  expect(screen.getByText('未配置快捷入口')).toBeOnTheScreen()
  expect(tap('广告')).toEqual({ type: 'page', value: '/family/packages', label: '广告' })
  // The second item has no `link_url` but still counts, hence two. The slot without items shows
  // the placeholder checked next.
  expect(screen.getByText(/项轮播/)).toHaveTextContent('2 项轮播')
  expect(screen.getByText('广告位预留')).toBeOnTheScreen()
})

// Zero counts as not set and gives six, the string "3" is read as a number, and -2 is raised to
// one.
test.each<[unknown, number]>([
  [undefined, 6],
  [0, 6],
  ['3', 3],
  [-2, 1],
])('an article section with the limit %p shows %i', async (limit, count) => {
  // Eight articles exceed every limit tested, and ids start at 0 to prove that a zero id still
  // reaches the link.
  const articles = Array.from({ length: 8 }, (_, id) => ({ id, title: `文章${id}` }))
  await show([{ type: 'articleSection', limit: limit as number }], { articles })
  expect(screen.getAllByText(/^文章/)).toHaveLength(count)
  expect(tap('文章0')).toMatchObject({ type: 'page', value: 'family-article-detail?id=0' })
  expect(tap('全部 >')).toMatchObject({ value: 'family-article-list' })
})

// The rows at 0 show that the price alone does not make a course free: by subscription or trial it
// keeps the label of its mode.
test.each([
  ['0.00', 'free', '免费', '免费观看'],
  [0, 'subscription', '会员专享', '会员专享'],
  [0, 'trial', '付费', '试看后收费'],
  [29.9, 'trial', '付费', '试看后收费'],
  [29.9, 'single', '付费', '单次购买'],
])('a course at %p by %s says %s and %s', async (price, price_mode, badge, access) => {
  await show([{ type: 'paidContent' }], { videos: [{ id: 1, title: '课', price, price_mode }] })
  const texts = screen.getAllByText(/^(免费|付费|会员专享|试看后收费|单次购买)/)
  expect(texts.map(({ props }) => props.children)).toEqual([badge, access])
})

test('the caregiver sees figures, trip and orders', async () => {
  await show(
    [
      {
        type: 'statsOverview',
        metrics: [
          { k: 'todayDone', label: '自己的名字' },
          { k: 'toString', label: '' },
        ],
      },
      { type: 'currentTrip' },
      buildDefaultBlock('hallEntry', 'hallEntry'),
      { type: 'incomeEntry', showBalance: false },
      { type: 'myOrders', title: '订单', statuses: { pending: true } },
      { type: 'myOrders', title: '没有状态', statuses: {} },
    ],
    {
      stats: { todayDone: 3, balance: 900 },
      currentTrip: { serviceName: '', address: '春熙路' },
      availableCount: 0,
    },
  )
  // The block's own label for the metric gives way to the fixed name of its key.
  expect(screen.getByText('今日完成')).toBeOnTheScreen()
  expect(screen.getByText('3')).toBeOnTheScreen()
  // An empty service name is replaced by a general one.
  expect(screen.getByText('上门服务')).toBeOnTheScreen()
  expect(tap('进入行程')).toMatchObject({ type: 'trip', value: 'current' })
  // A count of 0 is drawn and not treated as missing.
  expect(tap('可抢工单 0 个')).toMatchObject({ type: 'hall' })
  // `getByText` fails on more than one match, so this also proves that the balance of 900 shows
  // nowhere with its sign.
  expect(screen.getByText(/^¥/)).toHaveTextContent('¥--')
  expect(tap('待服务')).toEqual({ type: 'order_status', value: 'pending', label: '待服务' })
  expect(screen.queryByText('服务中')).toBeNull()
  // With no status switched on, the block goes away together with its title.
  expect(screen.queryByText('没有状态')).toBeNull()
})

test('notices take turns', async () => {
  const items = ['第一条', '第二条'].map((text) => ({ id: text, text, link: null }))
  await show([{ type: 'noticeBar', items }])
  // Three seconds bring the next notice; the second wait wraps from the last of the two back to
  // the first. `act` lets the change be drawn before the screen is read.
  const wait = () => act(() => jest.advanceTimersByTime(3000))
  expect(screen.getByText('第一条')).toBeOnTheScreen()
  wait()
  expect(screen.getByText('第二条')).toBeOnTheScreen()
  wait()
  expect(screen.getByText('第一条')).toBeOnTheScreen()
})

test('a carousel leaves out slides without a picture and follows the swipe', async () => {
  const link = { type: 'page', value: 'packages', label: '包月照护' }
  await show([
    {
      type: 'carousel',
      slides: [
        { image: '', link },
        { image: 'https://a.cn/1.webp', link },
        { image: 'https://a.cn/2.webp', link: null },
      ],
    },
  ])
  const carousel = screen.getByLabelText('轮播图')
  // The test renderer lays nothing out, so the carousel has to be told its width.
  fireEvent(carousel, 'layout', { nativeEvent: { layout: { width: 300, height: 160 } } })
  fireEvent.press(screen.getByRole('button', { name: '包月照护' }))
  expect(followed).toEqual([link])

  const mark = (name: string) => screen.getByRole('tab', { name })
  expect(mark('第 1 页，共 2 页')).toBeSelected()
  // The swipe stops slightly short: 290 / 300 is about 0.97, which has to count as index 1, the
  // second page. Cutting off the fraction would leave the first page selected.
  fireEvent.scroll(screen.getByTestId('pager'), {
    nativeEvent: { contentOffset: { x: 290 }, layoutMeasurement: { width: 300 } },
  })
  expect(mark('第 2 页，共 2 页')).toBeSelected()
})
