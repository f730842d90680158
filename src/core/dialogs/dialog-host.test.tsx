import { press } from '@test/gestures'
import { router, Stack } from 'expo-router'
import { act, fireEvent, renderRouter, screen } from 'expo-router/testing-library'
import { Text } from 'react-native'
import { OverlayHost } from '../overlay/overlay-host'
import { safeToast } from '../toast/toast'
import { ToastHost } from '../toast/toast-host'
import { Alert, confirmAsync, getDialogState, showActions, showAlert } from './dialog-bus'
import { DialogHost } from './dialog-host'

const Page = () => <Text>page</Text>
const App = ({ toasts = true }) => (
  <OverlayHost>
    <Stack />
    {toasts && <ToastHost />}
    <DialogHost />
  </OverlayHost>
)

const open = (layout = () => <App />) =>
  renderRouter({ _layout: layout, index: Page, other: Page }, { initialUrl: '/?tab=1' })
const dismiss = () => fireEvent(screen.getByTestId('dialog-host'), 'accessibilityEscape')
const goTo = (path: '/other' | '/?tab=2') => act(() => router.navigate(path))
const labels = () => screen.queryAllByRole('button').map((button) => button.props.testID)
/** What a promise has come to, or "open". */
const outcome = (promise: Promise<unknown>) => Promise.race([promise, Promise.resolve('open')])
const ask = <T,>(opens: () => T) => {
  let result!: T
  act(() => {
    result = opens()
  })
  return result
}

afterEach(() => act(() => getDialogState()?.onDismiss?.()))

describe('confirmAsync', () => {
  test.each([
    ['the confirm button', () => press('确定'), true],
    ['the cancel button', () => press('取消'), false],
    ['a dismissal', dismiss, false],
    ['a change of path', () => goTo('/other'), false],
  ])('%s answers', async (_name, answer, expected) => {
    open()
    const result = ask(() => confirmAsync('删除地址？', '删除后不能恢复'))
    expect(screen.getByText('删除后不能恢复')).toBeOnTheScreen()
    expect(labels()).toEqual(['dialog-btn-取消', 'dialog-btn-确定'])
    await answer()
    expect(await result).toBe(expected)
    expect(screen.queryByTestId('dialog-host')).toBeNull()
  })

  test('other parameters on the same path leave it open', () => {
    open()
    ask(() => confirmAsync('删除地址？'))
    goTo('/?tab=2')
    expect(screen.getByText('删除地址？')).toBeOnTheScreen()
  })
})

test('a new dialog replaces the visible one, which never answers', async () => {
  open()
  const first = ask(() => confirmAsync('第一个'))
  const stale = getDialogState()
  const second = ask(() => showAlert('第二个', ''))
  expect(screen.queryByText('第一个')).toBeNull()
  expect(labels()).toEqual(['dialog-btn-确定'])
  act(() => stale?.onConfirm?.())
  expect(screen.getByText('第二个')).toBeOnTheScreen()
  await press('确定')
  await second
  expect(await outcome(first)).toBe('open')
})

test('an action may open the next dialog; a dismissal runs none', async () => {
  open()
  const call = jest.fn(() => Alert.alert('呼叫中'))
  const never = jest.fn()
  const actions = [
    { text: '呼叫', onPress: call },
    { text: '算了', style: 'cancel' as const, onPress: never },
  ]
  ask(() => showActions('联系护理员', undefined, actions))
  await press('呼叫')
  expect(call).toHaveBeenCalledTimes(1)
  expect(screen.getByText('呼叫中')).toBeOnTheScreen()

  ask(() => showActions('联系护理员', undefined, actions))
  dismiss()
  expect(never).not.toHaveBeenCalled()
  expect(getDialogState()).toBeNull()
})

describe('the Alert shim', () => {
  test('shows every button in order, and "OK" where there is none', async () => {
    open()
    const chosen = jest.fn()
    ask(() =>
      Alert.alert('取消订单？', '退款原路返回', [
        { text: '再想想', style: 'cancel' },
        { text: '改时间' },
        { style: 'destructive', onPress: chosen },
      ]),
    )
    expect(labels()).toEqual(['dialog-btn-再想想', 'dialog-btn-改时间', 'dialog-btn-OK'])
    await press('OK')
    expect(chosen).toHaveBeenCalledTimes(1)
    ask(() => Alert.alert('好了', undefined, []))
    expect(labels()).toEqual(['dialog-btn-OK'])
  })
})

describe('toasts', () => {
  test('the next replaces the last, lies above dialogs and goes by itself', () => {
    open()
    ask(() => showAlert('提示', '内容'))
    ask(() => safeToast('error', '提交失败'))
    ask(() => safeToast('success', '已保存', '明天上午上门'))
    expect(screen.queryByText('提交失败')).toBeNull()
    expect(screen.getByText('明天上午上门')).toBeOnTheScreen()
    act(() => jest.advanceTimersByTime(2900))
    expect(screen.getByText('已保存')).toBeOnTheScreen()
    act(() => jest.advanceTimersByTime(6000))
    expect(screen.queryByText('已保存')).toBeNull()
  })

  test('without a toast display the message comes as a dialog', () => {
    open(() => <App toasts={false} />)
    ask(() => safeToast('error', '提交失败', '请重试'))
    expect(screen.getByText('请重试')).toBeOnTheScreen()
    expect(labels()).toEqual(['dialog-btn-OK'])
  })
})
