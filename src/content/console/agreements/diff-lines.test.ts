import { diffLines } from './diff-lines'

test.each([
  ['a\nb\nc', 'a\nx\nc', ['eq a', 'del b', 'add x', 'eq c']],
  ['a\nb', 'b\na', ['del a', 'eq b', 'add a']],
  ['', undefined, ['eq ']],
  ['', 'x', ['del ', 'add x']],
  ['a', 'a\n', ['eq a', 'add ']],
  ['a\n', 'a', ['eq a', 'del ']],
  ['a\r\nb ', 'a\nb', ['del a\r', 'del b ', 'add a', 'add b']],
])('%j against %j', (before, after, entries) => {
  expect(diffLines(before, after).map(({ type, text }) => `${type} ${text}`)).toEqual(entries)
})
