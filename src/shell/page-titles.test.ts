import { consoleTitle } from '@/console/shell/page-titles'
import { PAGE_TITLES } from '@/core/router/page-titles'
import { ROUTES, sameScreenAs } from '@/core/router/route-table'

const PAGES = ROUTES.filter((route) => !route.endsWith('_layout'))
const titleOf = (route: string) => PAGE_TITLES[route] ?? consoleTitle(route)

test('no page is without a title, and no title without its page', () => {
  expect(PAGES.filter((route) => !titleOf(route))).toEqual([])
  const known = [...PAGES, 'admin', 'branch', 'hospital']
  expect(Object.keys(PAGE_TITLES).filter((route) => !known.includes(route))).toEqual([])
})

// Both apps have the pages that lie in no folder.
test.each([
  ['family app', /^(\(family\)|family|orders)\/|^[^/]+$/],
  ['caregiver app', /^(\(caregiver\)|caregiver)\/|^[^/]+$/],
  ['headquarters', /^admin\//],
  ['branches', /^branch\//],
  ['hospitals', /^hospital\//],
])('in the %s each page has a title of its own', (_, isOfFront) => {
  const seen = new Map<string | undefined, string>()
  const shared = PAGES.filter((route) => isOfFront.test(route)).flatMap((route) => {
    const other = seen.get(titleOf(route))
    seen.set(titleOf(route), route)
    const isSameScreen = other && (sameScreenAs(route) === other || sameScreenAs(other) === route)
    return other && !isSameScreen ? [`${other} and ${route}: ${titleOf(route)}`] : []
  })
  expect(shared).toEqual([])
})
