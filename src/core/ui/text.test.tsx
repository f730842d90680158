import { render, screen } from '@testing-library/react-native'
import { Text as PlatformText } from 'react-native'
import { Text } from './text'

/** What the phone is given, with "+" where a line may not end. */
const drawn = () =>
  [screen.UNSAFE_getByType(PlatformText).props.children].flat().join('').replaceAll('\u2060', '+')

test.each([
  ['预约 2026-12-27 上午', '预约 2+0+2+6+-+1+2+-+2+7 上午'],
  ['12月7日 8:00-9:00', '1+2+月+7+日 8+:+0+0+-+9+:+0+0'],
  ['红星路12号2单元，3-2-501室', '红星路1+2+号2+单+元，3+-+2+-+5+0+1+室'],
  ['订单 QH202612270001 共 3 项', '订单 QH202612270001 共 3 项'],
])('no line ends inside a date or a door number: %s', (text, expected) => {
  render(<Text>{text}</Text>)
  expect(drawn()).toBe(expected)
  expect(screen.getByText(text)).toBeTruthy()
})

test('a date may be written in pieces, and what can be copied stays as it is', () => {
  render(<Text>{7}日</Text>)
  expect(drawn()).toBe('7+日')
  render(<Text selectable>红星路12号</Text>)
  expect(drawn()).toBe('红星路12号')
})
