import { Linking } from 'react-native'
import { jumpToUrl, submitPayForm } from './web-pay'

test('what cannot be opened or posted is told once, or not at all', async () => {
  const onFail = jest.fn()
  const open = jest.spyOn(Linking, 'openURL').mockRejectedValue(new Error('no app'))
  await jumpToUrl('https://pay.example', onFail)
  expect(onFail).toHaveBeenCalledTimes(1)
  await jumpToUrl('https://pay.example')
  submitPayForm({ action: 'https://pay.example' }, onFail)
  submitPayForm({})
  expect(onFail).toHaveBeenCalledTimes(2)
  open.mockResolvedValue(true)
  await jumpToUrl('https://pay.example', onFail)
  expect(onFail).toHaveBeenCalledTimes(2)
})
