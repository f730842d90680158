import { act, renderHook } from '@testing-library/react-native'
import { createElement, type ReactNode } from 'react'
import { ApiError, NoAnswer } from '@/core/api/api'
import { dismissActiveDialog, getDialogState, showAlert } from '@/core/dialogs/dialog-bus'
import { mountToastDisplay } from '@/core/toast/toast'
import { PhoneColumn } from '@/core/ui/phone-column'
import { queryClient } from './query-client'
import { useAction } from './use-action'

type Options = Parameters<typeof useAction<string, number>>[1]

function setUp(options: Options) {
  const calls: { id: number; resolve: (text: string) => void; reject: (why: Error) => void }[] = []
  const work = (id: number) =>
    new Promise<string>((resolve, reject) => calls.push({ id, resolve, reject }))
  const hook = renderHook(() => useAction(work, options))
  const press = (id: number) => act(async () => void hook.result.current.run(id))
  return { ...hook, calls, press }
}

afterEach(() => {
  dismissActiveDialog()
  queryClient.clear()
})

test('a second press does nothing; after a failure the screen is read again and it can be repeated', async () => {
  const onDone = jest.fn()
  const { result, calls, press } = setUp({ failed: '保存失败', onDone })
  queryClient.setQueryData(['shown'], 1)
  await act(async () => void [result.current.run(1), result.current.run(2)])
  expect([calls.length, result.current.isBusy, result.current.input]).toEqual([1, true, 1])

  await act(async () => calls[0]?.reject(new ApiError(400, { error: '税号有误' })))
  expect(getDialogState()).toMatchObject({ title: '保存失败', content: '税号有误' })
  expect(queryClient.getQueryState(['shown'])?.isInvalidated).toBe(true)
  expect(onDone).not.toHaveBeenCalled()

  await press(3)
  await act(async () => calls[1]?.resolve('好'))
  expect(onDone.mock.calls).toEqual([['好', 3]])
  expect(result.current.isBusy).toBe(false)
})

test.each([
  [
    '保存失败',
    { title: '保存失败', content: '税号有误' },
    { title: '保存失败', content: '请重试' },
  ],
  [
    { title: '保存失败', otherwise: '仅总部可操作' },
    { title: '保存失败', content: '税号有误' },
    { title: '保存失败', content: '仅总部可操作' },
  ],
  [
    { title: '保存失败', otherwise: '请稍后重试', toast: true },
    { text1: '保存失败', text2: '税号有误' },
    { text1: '保存失败', text2: '请稍后重试' },
  ],
  [{ otherwise: '保存失败' }, { text1: '税号有误' }, { text1: '保存失败' }],
  [{ title: '保存失败', text: '文件过大' }, { content: '文件过大' }, { content: '文件过大' }],
] as const)(
  '%j gives the reason, and its own words where there is none',
  async (failed, refused, unanswered) => {
    const shown: unknown[] = []
    const unmount = mountToastDisplay((toast) => shown.push(toast))
    const { calls, press } = setUp({ failed })
    for (const error of [new ApiError(400, { error: '税号有误' }), new NoAnswer()]) {
      await press(1)
      await act(async () => calls.at(-1)?.reject(error))
      if (getDialogState()) shown.push(getDialogState())
      dismissActiveDialog()
    }
    unmount()
    expect(shown).toMatchObject([refused, unanswered])
  },
)

test('it runs only after a yes, and a question that was replaced blocks nothing', async () => {
  const { calls, press } = setUp({ confirm: { title: '删除', yes: '删除', danger: true } })
  await press(1)
  await act(async () => getDialogState()?.actions?.[0]?.onPress?.())
  await press(2)
  void showAlert('来电')
  await press(3)
  expect(calls).toEqual([])
  await act(async () => getDialogState()?.actions?.[1]?.onPress?.())
  expect(calls).toMatchObject([{ id: 3 }])
})

test('who has left is told the outcome, but not led anywhere', async () => {
  const onDone = jest.fn()
  const { calls, press, unmount } = setUp({ done: { title: '已保存' }, onDone })
  await press(1)
  unmount()
  await act(async () => calls[0]?.resolve('好'))
  expect(getDialogState()?.title).toBe('已保存')
  expect(onDone).not.toHaveBeenCalled()
})

test.each([
  ['a phone app', 'dialog', false, undefined],
  ['a console', 'toast', true, undefined],
  ['a console, where it has to be read,', 'dialog', true, false],
])('in %s a success with a title is a %s', async (_, expected, wide, toast) => {
  const shown: unknown[] = []
  const unmount = mountToastDisplay(() => shown.push('toast'))
  const wrapper = ({ children }: { children: ReactNode }) =>
    createElement(PhoneColumn, { wide, children })
  const work = async (isSound: boolean) => {
    if (!isSound) throw new Error()
  }
  const done = { title: '派单成功', text: '已派单给 王秀兰', toast }
  const { result } = renderHook(() => useAction(work, { done, failed: '派单失败' }), { wrapper })
  for (const isSound of [true, false]) {
    await act(async () => void (await result.current.run(isSound)))
    if (getDialogState()) shown.push('dialog')
    dismissActiveDialog()
  }
  unmount()
  expect(shown).toEqual([expected, 'dialog'])
})

test('with perInput a row waits only for itself', async () => {
  const begun: number[] = []
  const work = (id: number) => new Promise(() => void begun.push(id))
  const { result } = renderHook(() => useAction(work, { perInput: true }))
  await act(async () => {
    for (const id of [1, 1, 2]) void result.current.run(id)
  })
  expect(begun).toEqual([1, 2])
})
