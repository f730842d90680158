import { canCombine, lockReason, MUTEX_GROUP_DESC } from './combination-rules'

const item = (biz_block: number, biz_group?: string, biz_form?: string) => ({
  biz_block,
  biz_group,
  biz_form,
})
const care = item(1, 'ltci')
const nursing = item(2, 'medical')
const { medical, postop, solo, activity, consult, block4 } = MUTEX_GROUP_DESC

test.each([
  ['home care', care, [], undefined],
  ['medical care', nursing, [], undefined],
  ['medical care beside its like', item(2, 'ltci'), [nursing], undefined],
  ['home care beside medical care', care, [nursing], medical],
  ['medical care beside home care', nursing, [care], medical],
  ['a block without a rule', item(Number.NaN), [care, item(3), item(5), item(7)], undefined],
  ['an escort', item(2, 'solo'), [], solo],
  ['care after a hospital', item(2, 'postop'), [nursing], postop],
  ['an adaptation', item(4, 'solo'), [], block4],
  ['a consultation by its block', item(6), [], consult],
  ['a consultation by its group', item(4, 'consult'), [], consult],
  ['an activity', item(7, 'activity', 'activity'), [], activity],
  ['an activity without a group', item(7, undefined, 'activity'), [care], '该服务需单独下单'],
])('%s', (_name, one, ticked, reason) => {
  expect(lockReason(ticked, one)).toBe(reason)
  if (ticked.length === 0) expect(canCombine(one)).toBe(reason === undefined)
})
