import { certsOf, toggleCert, toggleRequired } from './cert-mapping'

const HEALTH = { workerType: '月嫂', certType: '健康证', required: true, enabled: true }
const OTHERS = { ...HEALTH, workerType: '康复治疗师' }
const HIDDEN = { ...HEALTH, required: false, enabled: false }

test.each([
  ['adds as required', toggleCert, [OTHERS], [OTHERS, HEALTH]],
  ['removes', toggleCert, [OTHERS, HEALTH], [OTHERS]],
  ['enables a hidden entry', toggleCert, [OTHERS, HIDDEN], [OTHERS, HEALTH]],
  ['makes optional', toggleRequired, [OTHERS, HEALTH], [OTHERS, { ...HEALTH, required: false }]],
])('%s, for one profession alone', (_, change, before, after) => {
  expect(change(before, '月嫂', '健康证')).toEqual(after)
})

test('a hidden entry is not shown', () => {
  expect(certsOf([OTHERS, HIDDEN], '月嫂')).toEqual([])
})
