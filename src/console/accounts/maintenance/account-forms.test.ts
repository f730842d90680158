import { editBody, NEW_ACCOUNT, newBody, newErrors, passwordErrors } from './account-forms'

test.each([
  [' abc_1 ', true],
  ['abc', false],
  ['a'.repeat(21), false],
  ['ab-cd', false],
  ['abc名', false],
])('the user name "%s" passes: %s', (username, passes) => {
  expect(!newErrors({ ...NEW_ACCOUNT, username }).username).toBe(passes)
})

test.each([
  [' Abcde1 ', true],
  ['abcdef', false],
  ['123456', false],
  [' abcd1 ', false],
])('the password "%s" can be set: %s', (password, passes) => {
  expect(!passwordErrors({ password }).password).toBe(passes)
})

test('what is left empty is not sent', () => {
  expect(newBody({ ...NEW_ACCOUNT, username: ' abcd ', password: ' 12345' })).toEqual({
    username: 'abcd',
    name: 'abcd',
    password: ' 12345',
    role: 'city_ops',
  })
  expect(
    editBody({ name: ' ', role: 'cs', orgId: 0, phone: '', password: '', idCardNo: '' }),
  ).toEqual({ role: 'cs' })
})
