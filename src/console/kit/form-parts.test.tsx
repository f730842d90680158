import { press, pressReturn, textIn, type } from '@test/gestures'
import { render, screen } from '@testing-library/react-native'
import { type ReactNode, useState } from 'react'
import { Input } from './field'
import { RowsField } from './rows-field'
import { TagsField } from './tags-field'

type Bound = { value: string[]; onChange: (value: string[]) => void }

/** Shows a field with a value of its own, and tells what that is by now. */
function hold(start: string[], field: (bound: Bound) => ReactNode) {
  const seen = [start]
  function Holder() {
    const [value, setValue] = useState(start)
    function onChange(next: string[]) {
      seen.push(next)
      setValue(next)
    }
    return field({ value, onChange })
  }
  render(<Holder />)
  return () => seen.at(-1)
}

test('tags are trimmed and kept once, without the mark that they show', async () => {
  const tags = hold(['助浴'], (bound) => (
    <TagsField label="标签" placeholder="" mark="#" {...bound} />
  ))
  type('标签', ' 助餐 ')
  await pressReturn('标签')
  type('标签', '助浴')
  await press('添加')
  expect([tags(), textIn('标签')]).toEqual([['助浴', '助餐'], ''])
  await press('移除 #助浴')
  expect(tags()).toEqual(['助餐'])
})

test('rows keep what was typed when they are moved and removed', async () => {
  const rows = hold(['甲', '乙'], (bound) => (
    <RowsField label="步骤" ordered most={3} add={{ label: '添加', row: () => '' }} {...bound}>
      {(row, change, at) => <Input label={`步骤 ${at + 1}`} value={row} onChangeText={change} />}
    </RowsField>
  ))
  await press('添加')
  expect(screen.getByRole('button', { name: '添加' })).toBeDisabled()
  type('步骤 3', '丙')
  await press('上移步骤第 3 项')
  await press('下移步骤第 1 项')
  await press('删除步骤第 2 项')
  expect([rows(), textIn('步骤 1')]).toEqual([['丙', '乙'], '丙'])
})
