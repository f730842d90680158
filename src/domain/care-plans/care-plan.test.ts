import { heldMeanwhile } from './care-plan'

test.each([
  [[2, 1], /签字前仍按已签字的 v2 服务$/],
  [[1, 2], /签字前仍按已签字的 v2 服务$/],
  [[], undefined],
])('with the versions %j signed, the newest of them holds until the next is', (signed, text) => {
  const confirmations = signed.map((version) => ({ version, confirmedAt: '2026-05-01T09:00:00' }))
  const held = heldMeanwhile({ status: 'pending_confirm', version: 3, confirmations })
  if (text) expect(held).toMatch(text)
  else expect(held).toBeUndefined()
})
