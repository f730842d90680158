import { authorisationLink } from './payout-rules'

test.each(['https://example.com/a?b=1', 'alipays://a', 'alipay://a', 'weixin://a'])(
  'an authorisation opens %s',
  (url) => expect(authorisationLink(url)).toBe(url),
)

test("a path is one of the backend's pages", () =>
  expect(authorisationLink('/api/v1/page?ticket=1')).toBe('http://localhost/api/v1/page?ticket=1'))

test.each([
  undefined,
  '',
  'http://example.com',
  '//example.com',
  '/\\example.com',
  'javascript:alert(1)//https://',
  'intent://a',
  'weixinx://a',
  { href: 'https://example.com' },
])('an authorisation does not open %p', (url) => expect(authorisationLink(url)).toBeUndefined())
