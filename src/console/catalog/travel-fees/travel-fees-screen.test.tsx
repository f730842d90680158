import { failRead, press, pressReturn, retry, see, textIn, type } from '@test/gestures'
import { renderConsole } from '@test/render-app'
import { screen } from 'expo-router/testing-library'

test('a city keeps its own two points: empty is none, and a mistyped one erases nothing', async () => {
  const backend = await renderConsole('/branch/travel-fees', 'chengdu', {
    before: (backend) => failRead(backend, '/api/v1/branch/travel-fee-configs'),
  })
  const stored = () => backend.levers.records('travel_fee_configs')[0]
  await see('加载失败')
  expect(screen.queryByText('暂无可配置的城市')).toBeNull()
  await retry()
  await see('ID 1')
  expect(screen.queryByText('ID 2')).toBeNull()

  type('成都打车费', '-1.2.3元')
  expect(textIn('成都打车费')).toBe('1.2.3')
  await press('保存')
  await see('成都的打车费需为数字')
  expect(stored()).toMatchObject({ taxiFee: 22 })

  type('成都打车费', '3.456')
  type('成都公共交通费', '')
  await pressReturn('成都打车费')
  await screen.findByDisplayValue('3.46')
  expect(stored()).toMatchObject({ publicTransitFee: null, taxiFee: 3.46 })
})

test('an inspection reads the fees and cannot change them', async () => {
  await renderConsole('/branch/travel-fees?inspect=1', 'hq')
  await see('ID 1')
  expect(screen.getByLabelText('成都打车费').props).toMatchObject({ value: '22', editable: false })
  expect(screen.queryByText('保存')).toBeNull()
})
