import { press } from '@test/gestures'
import { renderRouter, screen } from 'expo-router/testing-library'
import { Text } from '@/core/ui/text'
import { NotFoundScreen } from './not-found-screen'

test('an unknown path is named and leads home', async () => {
  renderRouter(
    { index: () => <Text>首页</Text>, '+not-found': NotFoundScreen },
    { initialUrl: '/no/such/page' },
  )
  screen.getByText('/no/such/page')
  await press('返回首页')
  screen.getByText('首页')
})
