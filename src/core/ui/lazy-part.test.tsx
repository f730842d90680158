import { act, fireEvent, renderRouter, screen } from 'expo-router/testing-library'
import { lazyPart } from './lazy-part'
import { Text } from './text'

test('a part that could not be loaded comes with a retry of its own', async () => {
  const log = jest.spyOn(console, 'error').mockImplementation(() => {})
  const MapPart = ({ name }: { name: string }) => <Text>{name}来了</Text>
  const load = jest.fn(async () => MapPart).mockRejectedValue(new Error('no network'))
  const Part = lazyPart(load, <Text>请稍候</Text>)

  renderRouter({ index: () => <Part name="地图" /> })
  screen.getByText('请稍候')
  const retry = await screen.findByRole('button', { name: '点击重试' }, { timeout: 4000 })
  expect(load).toHaveBeenCalledTimes(3)
  load.mockImplementation(async () => MapPart)
  fireEvent.press(retry)
  screen.getByText('请稍候')
  await act(async () => {})
  screen.getByText('地图来了')
  log.mockRestore()
})
