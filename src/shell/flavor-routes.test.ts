import { flavorTarget } from './flavor-routes'

test.each([
  ['caregiver', '/family-login', '/caregiver-login'],
  ['caregiver', '/family/booking', '/hall'],
  ['caregiver', '/orders', '/hall'],
  ['caregiver', '/orders/7', '/hall'],
  ['caregiver', '/malls', undefined],
  ['caregiver', '/family-quick-login', undefined],
  ['caregiver', '/hall', undefined],
  ['family', '/caregiver-login', '/family-login'],
  ['family', '/me', '/'],
  ['family', '/caregiver/orders', '/'],
  ['family', '/caregiver-quick-login', undefined],
  ['family', '/caregiver-app', undefined],
  ['family', '/mall', undefined],
])('%s app: %s leads to %s', (flavor, path, target) => {
  expect(flavorTarget(path, flavor === 'caregiver')).toBe(target)
})
