import { redirectSystemPath } from './return-links'

test.each([
  ['qinghelejufamily://safepay/?%7B%22memo%22%7D', false],
  ['wx0123456789abcdef://oauth?code=1&state=2', false],
  ['https://app.example.com/wx0123456789abcdef/oauth?code=1', false],
  ['qingheleju://auth-callback?token=1', true],
  ['https://app.example.com/orders/7', true],
  ['/family/order-detail?id=7', true],
])('%s opens a page: %s', (path, opens) => {
  expect(redirectSystemPath({ path })).toBe(opens ? path : null)
})
