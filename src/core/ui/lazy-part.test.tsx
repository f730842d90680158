import { act, fireEvent, renderRouter, screen } from 'expo-router/testing-library'
import { ErrorBoundary } from '@/core/shell/error-boundary'
import { lazyPart } from './lazy-part'
import { Text } from './text'

test('a part that could not be loaded comes with the retry of the error view', async () => {
  const log = jest.spyOn(console, 'error').mockImplementation(() => {})
  const load = jest
    .fn(async () => ({ name }: { name: string }) => <Text>{name}来了</Text>)
    .mockRejectedValueOnce(new Error('no network'))
  const Part = lazyPart(load, <Text>请稍候</Text>)
  const Page = () => (
    <ErrorBoundary>
      <Part name="地图" />
    </ErrorBoundary>
  )

  renderRouter({ index: Page })
  fireEvent.press(await screen.findByRole('button', { name: '点击重试' }))
  screen.getByText('请稍候')
  await act(async () => {})
  screen.getByText('地图来了')
  expect(load).toHaveBeenCalledTimes(2)
  log.mockRestore()
})
