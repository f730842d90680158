import { createBackend } from '@backend/backend'
import { QueryClientProvider } from '@tanstack/react-query'
import { pressText, retry, see } from '@test/gestures'
import { fireEvent, renderRouter, screen } from 'expo-router/testing-library'
import type { ComponentProps } from 'react'
import { markAuthHydrated } from '@/core/api/api'
import { OverlayHost } from '@/core/overlay/overlay-host'
import { queryClient } from '@/core/query/query-client'
import { CityConfirmModal } from './city-confirm-modal'

const ACTIONS = ['onRetry', 'onContinueWaiting', 'onPressUseMapLocate', 'onViewMap'] as const

afterEach(() => queryClient.clear())
beforeEach(() => {
  markAuthHydrated()
  const backend = createBackend({ levers: true })
  globalThis.fetch = (input, init) => backend.fetch(new Request(input, init))
})

/** Opens the modal with every action at hand, as the family home has them. */
function openModal(props: Partial<ComponentProps<typeof CityConfirmModal>>) {
  const onConfirm = jest.fn()
  const actions = Object.fromEntries(ACTIONS.map((name) => [name, () => {}]))
  renderRouter({
    index: () => (
      <QueryClientProvider client={queryClient}>
        <OverlayHost>
          <CityConfirmModal
            visible
            onClose={() => {}}
            {...actions}
            onConfirm={onConfirm}
            {...props}
          />
        </OverlayHost>
      </QueryClientProvider>
    ),
  })
  return onConfirm
}

const buttons = () => screen.getAllByRole(/button|radio/).map((one) => one.props.accessibilityLabel)
const CITIES = ['成都，四川省 · 成都市', '重庆，重庆市']

test.each([
  ['service', /^定位服务暂时不可用/, ['重试']],
  ['timeout', /^定位超时/, ['继续等待定位结果']],
  ['unsupported', /识别为「昆明」，但该城市暂未开通平台服务。\s您可以/, ['重新定位']],
  ['', /^定位权限未开启/, ['重新定位']],
])('without a city (%p) it says why and offers ways out', async (reason, message, ways) => {
  openModal({ mode: 'unavailable', unavailableReason: reason, detectedName: '昆明' })
  await screen.findByText('成都')
  screen.getByText('选择您的城市')
  screen.getByText(message)
  expect(screen.queryAllByText(/^开启方法/)).toHaveLength(reason === '' ? 1 : 0)
  expect(buttons()).toEqual([
    '关闭城市选择',
    ...ways,
    '使用当前地图定位',
    ...CITIES,
    '查看服务地图',
    '暂不选择，稍后再试',
  ])
})

test('choosing another city', async () => {
  const onRestoreAuto = jest.fn()
  const onConfirm = openModal({
    mode: 'select',
    currentCityId: 2,
    deniedCityName: '昆明',
    showRestoreAuto: true,
    onRestoreAuto,
  })
  await pressText('成都')
  await pressText('昆明')
  expect(onConfirm.mock.calls).toEqual([
    [1, '成都'],
    [null, '昆明'],
  ])
  expect(screen.getByRole('radio', { checked: true })).toHaveTextContent(/^重庆/)
  await pressText('恢复自动定位（清除手动选择）')
  expect(onRestoreAuto).toHaveBeenCalledTimes(1)
  expect(screen.queryByText('使用当前地图定位')).toBeNull()
})

test('work under way shows and takes no second press', async () => {
  const onRetry = jest.fn()
  openModal({ reLocating: true, useMapLocating: true, onRetry })
  fireEvent.press(screen.getByRole('button', { name: '定位中…' }))
  expect(onRetry).not.toHaveBeenCalled()
  expect(screen.getByRole('button', { name: '正在定位…' })).toBeDisabled()
  await see('成都')
})

test('cities that cannot be read come with a retry', async () => {
  const { fetch } = globalThis
  globalThis.fetch = async () => new Response('{}', { status: 400 })
  openModal({ mode: 'select' })
  await see('城市列表加载失败，请稍后重试')
  globalThis.fetch = fetch
  await retry()
  await see('成都')
})
