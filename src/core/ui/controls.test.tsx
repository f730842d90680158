import { type } from '@test/gestures'
import { fireEvent, render, screen } from '@testing-library/react-native'
import { useState } from 'react'
import { View } from 'react-native'
import { Button } from './button'
import { Checkbox } from './checkbox'
import { MultiChips } from './chips'
import { Field } from './field'
import { ProfileRow } from './profile-rows'
import { SettingsRow, SettingsSection } from './settings-rows'
import { Stepper } from './stepper'
import { Text } from './text'

test('a busy or disabled button cannot be pressed', () => {
  const pay = jest.fn()
  const { rerender } = render(<Button label="去支付" onPress={pay} busy />)
  const tryToPay = () => fireEvent.press(screen.getByRole('button', { name: '去支付' }))
  tryToPay()
  rerender(<Button label="去支付" onPress={pay} disabled />)
  tryToPay()
  expect(pay).not.toHaveBeenCalled()
  rerender(<Button label="去支付" onPress={pay} />)
  tryToPay()
  expect(pay).toHaveBeenCalledTimes(1)
})

test('the first row that a section shows has no line above it', () => {
  render(
    <SettingsSection>
      {null}
      {false}
      {''}
      <SettingsRow label="地址" onPress={() => {}} />
      <SettingsRow label="发票" onPress={() => {}} />
    </SettingsSection>,
  )
  const lined = (label: string) =>
    screen.getByRole('button', { name: label }).props.className.includes('border-t')
  expect([lined('地址'), lined('发票')]).toEqual([false, true])
})

test('in a switch row only the switch reacts, also when it is off', () => {
  const switched = jest.fn()
  render(
    <SettingsRow
      label="接单提醒"
      badge="新"
      onPress={() => {}}
      switchValue={false}
      onSwitchChange={switched}
    />,
  )
  expect(screen.queryByRole('button')).toBeNull()
  fireEvent(screen.getByRole('switch', { name: '接单提醒' }), 'valueChange', true)
  expect(switched).toHaveBeenCalledWith(true)
  expect(screen.queryByText('新')).toBeNull()
})

test.each<[Partial<Parameters<typeof ProfileRow>[0]>, string[]]>([
  [{ value: ' 王秀英 ' }, ['姓名', '王秀英']],
  [{ value: 72 }, ['姓名', '72']],
  [{ value: 0 }, ['姓名', '未填写']],
  [{ value: '  ', placeholder: '请填写' }, ['姓名', '请填写']],
  [{ value: null, placeholder: '' }, ['姓名']],
])('a profile row with %j shows %j', (props, texts) => {
  render(<ProfileRow label="姓名" {...props} />)
  expect(screen.getAllByText(/./).map((text) => text.props.children)).toEqual(texts)
})

test.each([
  [true, 11, '+86 138 0013-８０００ 12', '13800138000'],
  ['orX', 18, '５１０１０４ 19480312 002X', '51010419480312002X'],
] as const)(
  'a field for digits (%p) keeps them of whatever is pasted',
  (digits, most, typed, kept) => {
    function Digits() {
      const [text, setText] = useState('')
      return (
        <Field label="号码" value={text} onChangeText={setText} digits={digits} maxLength={most} />
      )
    }
    render(<Digits />)
    type('号码', typed)
    expect(screen.getByDisplayValue(kept)).toBeTruthy()
  },
)

test('a tick is set by its box and its text, not by a link in the text', () => {
  const changed = jest.fn()
  const opened = jest.fn()
  render(
    <Checkbox checked={false} onChange={changed} label="同意用户协议">
      我已阅读并同意<Text onPress={opened}>《用户协议》</Text>
    </Checkbox>,
  )
  fireEvent.press(screen.getByText('《用户协议》'))
  expect([opened.mock.calls.length, changed.mock.calls.length]).toEqual([1, 0])
  fireEvent.press(screen.getByRole('checkbox', { name: '同意用户协议' }))
  expect(changed).toHaveBeenCalledWith(true)
})

test('a second tap ticks nothing on the page that the first one has opened', () => {
  const changed = jest.fn()
  function Pages() {
    const [isOpen, setOpen] = useState(false)
    return isOpen ? (
      <Checkbox checked={false} onChange={changed} label="同意用户协议" />
    ) : (
      <Button label="立即报名" onPress={() => setOpen(true)} />
    )
  }
  render(<Pages />)
  const tap = (text: string) =>
    fireEvent.press(screen.getByText(text), { nativeEvent: { pageX: 200, pageY: 780 } })
  tap('立即报名')
  tap('同意用户协议')
  expect(changed).not.toHaveBeenCalled()
})

test('several chips are reported in the order of the choices; a stepper stays in its range', () => {
  const chosen = jest.fn()
  const counted = jest.fn()
  const choices = ['a', 'b', 'c'].map((key) => ({ key, label: key }))
  render(
    <View>
      <MultiChips label="技能" choices={choices} values={['c', 'b']} onChange={chosen} />
      <Stepper label="人数" value={2} max={2} onChange={counted} />
    </View>,
  )
  fireEvent.press(screen.getByRole('checkbox', { name: 'a' }))
  fireEvent.press(screen.getByRole('checkbox', { name: 'b' }))
  expect(chosen.mock.calls).toEqual([[['a', 'b', 'c']], [['c']]])
  fireEvent.press(screen.getByLabelText('增加人数'))
  fireEvent.press(screen.getByLabelText('减少人数'))
  expect(counted.mock.calls).toEqual([[1]])
})
