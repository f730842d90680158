import { prepareChannelPage } from './channel-page.web'

test('a window that was closed meanwhile is no success', async () => {
  const replace = jest.fn()
  const page = { closed: true, location: { replace }, document: { write() {} } }
  Object.assign(window, { open: () => page })
  await expect(prepareChannelPage().open('https://bind.example')).rejects.toThrow('授权窗口已关闭')
  expect(replace).not.toHaveBeenCalled()
})
