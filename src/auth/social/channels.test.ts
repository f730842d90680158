import {
  INITIAL_SWITCHES,
  isNativeChannelAvailable,
  readSwitches,
  visibleChannels,
} from './channels'

test.each([
  ['nothing yet', INITIAL_SWITCHES, true, ['支付宝']],
  ['an empty configuration', readSwitches({}), true, ['支付宝']],
  ['WeChat alone', readSwitches({ wechat: true, alipay: false }), true, ['微信']],
  ['all of them', readSwitches({ wechat: true, apple: true, qq: true }), true, ['微信', '支付宝']],
  ['no more than true', readSwitches({ wechat: 1, alipay: 0 }), true, ['支付宝']],
  ['the caregiver app', readSwitches({ wechat: true }), false, []],
])('%s', (_, switches, isOffered, names) => {
  expect(visibleChannels(switches, isOffered).map(({ name }) => name)).toEqual(names)
})

test('only WeChat and Alipay have an app to ask', () => {
  expect(['wechat', 'alipay', 'apple', 'qq'].map(isNativeChannelAvailable)).toEqual([
    true,
    true,
    false,
    false,
  ])
})
