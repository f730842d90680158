import { Slot, Stack, useLocalSearchParams } from 'expo-router'
import { act, renderRouter } from 'expo-router/testing-library'
import {
  type SafeRouter,
  stripInspectOnNextNavigation,
  useLinkTo,
  useSafeRouter,
  useSafeSearchParams,
} from './safe-router'

/** What the screen in front got, and its router. */
let params: Record<string, unknown>
let plain: Record<string, unknown>
let router: SafeRouter
let frame: SafeRouter
let linkTo: ReturnType<typeof useLinkTo>
let renders = 0

const NAMES = ['id', 'title', 'paid', 'coupon', 'tags', 'gone', 'tab', 'page', 'inspect']
/** Names each parameter and lets it through as it comes. */
const SHAPE = Object.fromEntries(NAMES.map((name) => [name, (value: unknown) => value]))

function Probe() {
  renders++
  params = useSafeSearchParams(SHAPE)
  plain = useLocalSearchParams()
  router = useSafeRouter()
  return null
}

function Frame() {
  frame = useSafeRouter()
  linkTo = useLinkTo()
  return <Slot />
}

const go = (step: () => void) => act(step)
const open = (initialUrl = '/') =>
  renderRouter(
    {
      _layout: () => <Stack />,
      index: Probe,
      'orders/[id]': Probe,
      'branch/_layout': Frame,
      'branch/dashboard': Probe,
      'branch/orders': Probe,
    },
    { initialUrl },
  )

test('parameters arrive with their types, also after a reload of the address', () => {
  const sent = {
    id: 5,
    title: '预约 & 陪诊？100% 😀',
    paid: true,
    coupon: null,
    tags: ['a', { b: 1.5 }],
    gone: undefined,
  }
  const { gone, ...expected } = sent
  const app = open()
  go(() => router.push('/orders/7', sent))
  expect(params).toEqual(expected)
  expect(Object.keys(plain).sort()).toEqual(['__safeRouterPayload__', 'id'])

  const address = app.getPathnameWithParams()
  expect(address).toMatch(/^\/orders\/7\?__safeRouterPayload__=[\w-]+$/)
  app.unmount()
  open(address)
  expect(params).toEqual(expected)
})

test('without parameters a screen reads its path segments and query values as texts', () => {
  const app = open()
  go(() => router.push('/orders/7?tab=2'))
  expect(params).toEqual({ id: '7', tab: '2' })
  go(() => router.replace('/orders/8', {}))
  expect(params).toEqual({ id: '8' })
  expect(app.getPathnameWithParams()).toBe('/orders/8')
  go(() => router.push('/orders/9', { only: undefined }))
  expect(params).toEqual({ id: '9' })
  go(() => router.back())
  expect(app.getPathnameWithParams()).toBe('/orders/8')
})

test('what cannot be packed or unpacked is reported and never stops the navigation', () => {
  const log = jest.spyOn(console, 'log').mockImplementation(() => {})
  open()
  const loop: Record<string, unknown> = {}
  loop.self = loop
  go(() => router.push('/orders/7', loop))
  expect(params).toEqual({ id: '7' })
  expect(log).toHaveBeenLastCalledWith('[SafeRouter]', 'serialize failed:', expect.any(String))

  log.mockClear()
  go(() => router.push('/orders/8?__safeRouterPayload__=bm90IGpzb24'))
  expect(params).toEqual({ id: '8' })
  expect(log).toHaveBeenLastCalledWith('[SafeRouter]', 'deserialize failed:', expect.any(String))
  log.mockRestore()
})

test('the inspected city follows every navigation, until it is dropped', () => {
  const app = open('/branch/dashboard?inspect=12')
  go(() => router.push('/branch/orders'))
  expect(params).toEqual({ inspect: '12' })

  go(() => router.push('/branch/dashboard', { tab: 1 }))
  expect(params).toEqual({ tab: 1 })
  expect(plain.inspect).toBe('12')

  // The menu stands in the frame around the screens.
  go(() => frame.replace('/branch/orders?page=2'))
  expect(params).toEqual({ page: '2', inspect: '12' })

  go(() => router.replace('/branch/dashboard?inspect=30'))
  expect(params).toEqual({ inspect: '30' })

  stripInspectOnNextNavigation()
  go(() => frame.replace('/branch/orders'))
  expect(app.getPathnameWithParams()).toBe('/branch/orders')
  go(() => router.push('/branch/dashboard?inspect=12'))
  go(() => router.push('/branch/orders'))
  expect(params).toEqual({ inspect: '12' })
})

test('a link of the frame has the address that its press leads to', () => {
  const app = open('/branch/dashboard?inspect=12')
  const { href, onPress } = linkTo('/branch/orders', { page: 2 })
  go(onPress)
  expect(plain.inspect).toBe('12')
  expect(params).toEqual({ page: 2 })
  expect(app.getPathnameWithParams()).toBe(href)

  stripInspectOnNextNavigation()
  go(() => frame.replace('/branch/orders'))
  expect(linkTo('/branch/dashboard').href).toBe('/branch/dashboard')
})

test('router and parameters stay the same objects while the screen stays', () => {
  open('/orders/7')
  const before = { router, params, renders }
  go(() => router.setParams({ id: '7' }))
  expect(renders).toBeGreaterThan(before.renders)
  expect(router).toBe(before.router)
  expect(params).toBe(before.params)
})

// A path that the app does not have does not compile: the type check fails if one of these does.
void ((fromOutside: string) => {
  // @ts-expect-error misspelt
  router.push('/branch/ordres')
  // @ts-expect-error without its leading slash
  router.replace('branch/orders')
  // @ts-expect-error any text has to pass `asPath` first
  router.backOr(fromOutside)
})
