import { press, see, told, type } from '@test/gestures'
import { Stack } from 'expo-router'
import { act, renderRouter, screen } from 'expo-router/testing-library'
import { useState } from 'react'
import { DeviceEventEmitter, View } from 'react-native'
import { DialogHost } from '../dialogs/dialog-host'
import { OverlayHost } from '../overlay/overlay-host'
import { useAction } from '../query/use-action'
import { type SafeRouter, useSafeRouter } from '../router/safe-router'
import { Button } from '../ui/button'
import { Field } from '../ui/field'
import { PhoneColumn } from '../ui/phone-column'
import { Sheet } from '../ui/sheet'
import { Text } from '../ui/text'
import { useLeaveQuestion } from './unsaved-input'
import { useForm } from './use-form'

jest.mock('react-native/Libraries/Utilities/BackHandler', () =>
  jest.requireActual('react-native/Libraries/Utilities/BackHandler.android'),
)

let router: SafeRouter

function Home() {
  router = useSafeRouter()
  return <Text>首页</Text>
}

function Review() {
  router = useSafeRouter()
  const form = useForm({ text: '' })
  const [isPicking, setPicking] = useState(false)
  useLeaveQuestion(form.isChanged, '评价尚未提交')
  const send = useAction(async () => {}, { onDone: () => router.backOr('/') })
  return (
    <View>
      <Field label="评价" {...form.text('text')} />
      <Button label="选标签" onPress={() => setPicking(true)} />
      <Button label="提交" onPress={() => send.run()} />
      <Sheet visible={isPicking} title="标签" onClose={() => setPicking(false)}>
        <Button label="准时" onPress={() => form.set({ text: '准时' })} />
      </Sheet>
    </View>
  )
}

async function open({ isConsole = false, initialUrl = '/' } = {}) {
  renderRouter(
    {
      _layout: () => (
        <PhoneColumn wide={isConsole}>
          <OverlayHost>
            <Stack />
            <DialogHost />
          </OverlayHost>
        </PhoneColumn>
      ),
      index: Home,
      orders: Review,
      about: Home,
    },
    { initialUrl },
  )
  if (initialUrl === '/') act(() => router.push('/orders'))
}
const asksAndStays = async () => {
  await told('评价尚未提交', '取消')
  expect(screen).toHavePathname('/orders')
}
const backKey = () => DeviceEventEmitter.emit('hardwareBackPress')

test.each([
  ['back', '/', () => router.back()],
  ['the arrow', '/', () => router.backOr('/about')],
  ['the arrow of a page that a link has opened', '/orders', () => router.backOr('/')],
  ['a tab', '/', () => router.dismissTo('/')],
  ['the back key', '/', backKey],
])('%s asks before it loses what was typed, and only then', async (_name, initialUrl, leave) => {
  await open({ initialUrl })
  type('评价', '很')
  type('评价', '')
  type('评价', '很好')
  act(() => void leave())
  await asksAndStays()
  act(() => void leave())
  await told('评价尚未提交', '确定离开')
  await see('首页')
  expect(screen).toHavePathname('/')

  act(() => router.push('/orders'))
  type('评价', '很好')
  type('评价', '')
  act(() => void leave())
  await see('首页')
})

test('a page waits below the next one in the apps, but is soon forgotten in a console', async () => {
  await open()
  type('评价', '很好')
  act(() => router.push('/about'))
  expect(screen).toHavePathname('/about')
  screen.unmount()

  await open({ isConsole: true })
  type('评价', '很好')
  act(() => router.push('/about'))
  await asksAndStays()
})

test('what the backend has taken may be left', async () => {
  await open()
  type('评价', '很好')
  await press('提交')
  await see('首页')
})

test('the back key closes a sheet before it asks about the page below', async () => {
  await open()
  await press('选标签')
  await press('准时')
  act(() => void backKey())
  expect(screen.queryByText('标签')).toBeNull()
  act(() => void backKey())
  await asksAndStays()
})
