import { preparePayPage } from './pay-page.web'

/** The few things that paying asks of a browser. */
function browser(page: object | null) {
  const assign = jest.fn()
  Object.assign(window, { open: () => page, location: { assign } })
  return assign
}

const newPage = () => ({
  closed: false,
  opener: window,
  close: jest.fn(),
  location: { replace: jest.fn() },
  document: { write: jest.fn() },
})
const ADDRESS = 'https://pay.example/h5?id=1'

test('the page gets its address later, and no hold on the app', () => {
  const page = newPage()
  const onFail = jest.fn()
  browser(page)
  preparePayPage().open(ADDRESS, onFail)
  expect([page.location.replace.mock.lastCall, page.opener]).toEqual([[ADDRESS], null])
  expect(onFail).not.toHaveBeenCalled()
})

test('where windows are blocked the app itself goes there', () => {
  const assign = browser(null)
  preparePayPage().open(ADDRESS, jest.fn())
  expect(assign).toHaveBeenCalledWith(ADDRESS)
})

test.each([
  ['an address that is no web page', 'javascript:alert(1)', false],
  ['a window that was closed meanwhile', ADDRESS, true],
])('%s fails', (_, address, closed) => {
  const page = { ...newPage(), closed }
  const onFail = jest.fn()
  browser(page)
  preparePayPage().open(address, onFail)
  expect(onFail).toHaveBeenCalledTimes(1)
  expect(page.location.replace).not.toHaveBeenCalled()
})
