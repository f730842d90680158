import { pass } from '@test/gestures'
import { Stack } from 'expo-router'
import { fireEvent, renderRouter, screen } from 'expo-router/testing-library'
import { useState } from 'react'
import { View } from 'react-native'
import { Button } from '../ui/button'
import { Sheet } from '../ui/sheet'
import { Text } from '../ui/text'
import { OverlayHost } from './overlay-host'

const done = jest.fn()

/** Each first press brings something new: a sheet, another word on the button, the next row. */
function Page() {
  const [isOpen, setOpen] = useState(false)
  const [step, setStep] = useState(1)
  const [count, setCount] = useState(1)
  const [rows, setRows] = useState(['林国栋', '何素珍'])
  const [depth, setDepth] = useState(3)
  const send = (name: string) => {
    done(name)
    setTimeout(() => setRows((old) => old.filter((row) => row !== name)), 2000)
  }
  return (
    <View>
      <Button label="结束服务" onPress={() => setOpen(true)} />
      <Sheet visible={isOpen} onClose={() => setOpen(false)}>
        <Button label="确认结束" onPress={() => done('确认结束')} />
      </Sheet>
      <Button
        label={step === 1 ? '下一步' : '提交'}
        onPress={() => (step === 1 ? setStep(2) : done('提交'))}
      />
      <Button label={`加一份，已有 ${count} 份`} onPress={() => setCount(count + 1)} />
      {rows.map((name) => (
        <View key={name}>
          <Button label={`派送${name}`} onPress={() => send(name)} />
        </View>
      ))}
      <Button key={depth} label="返回" onPress={() => setDepth(depth - 1)} />
      <Text>{`共 ${count} 份，第 ${depth} 页`}</Text>
    </View>
  )
}

const SPOT = { pageX: 200, pageY: 780 }
type Place = { pageX?: number; pageY?: number; detail?: number; pointerType?: string }
const press = (label: string, nativeEvent: Place = SPOT) =>
  fireEvent.press(screen.getByRole('button', { name: label, includeHiddenElements: true }), {
    nativeEvent,
  })

beforeEach(async () => {
  const Layout = () => (
    <OverlayHost>
      <Stack />
    </OverlayHost>
  )
  renderRouter({ _layout: Layout, index: Page })
  await pass(5000)
  done.mockClear()
})

test('who taps on is not heard by the sheet that has just come, but as soon as it can be seen', async () => {
  press('结束服务')
  for (let taps = 0; taps < 2; taps++) {
    await pass(250)
    press('确认结束', { pageX: 215, pageY: 760 })
  }
  expect(done).not.toHaveBeenCalled()
  await pass(250)
  press('确认结束')
  expect(done).toHaveBeenCalledTimes(1)
})

test.each<[string, Place, number]>([
  ['at another place counts at once', { pageX: 200, pageY: 700 }, 1],
  ['of a mouse counts at once', { ...SPOT, detail: 1, pointerType: 'mouse' }, 1],
  ['that ends a double click does not', { ...SPOT, detail: 2, pointerType: 'mouse' }, 0],
  ['by a keyboard, which browsers place on the button, counts at once', { ...SPOT, detail: 0 }, 1],
  ['by a screen reader counts at once', {}, 1],
])('a press %s', (_name, place, times) => {
  press('结束服务', { ...SPOT, detail: 1, pointerType: place.pointerType })
  press('确认结束', place)
  expect(done).toHaveBeenCalledTimes(times)
})

test('what says the same but for a number, and the way back, may be pressed as fast as one likes', () => {
  press('加一份，已有 1 份')
  press('加一份，已有 2 份')
  press('返回', { pageX: 30, pageY: 40 })
  press('返回', { pageX: 30, pageY: 40 })
  expect(screen.getByText('共 3 份，第 1 页')).toBeTruthy()
})

test.each([
  ['a button that says something else by now', '下一步', 0, '提交'],
  ['the row that moves up when the answer is there', '派送林国栋', 2000, '派送何素珍'],
])('%s waits to be seen', async (_name, first, answer, next) => {
  press(first)
  await pass(answer)
  await pass(300)
  done.mockClear()
  press(next)
  expect(done).not.toHaveBeenCalled()
  await pass(600)
  press(next)
  expect(done).toHaveBeenCalledTimes(1)
})

test('who taps on is heard by what a closed sheet uncovers as soon as it can be seen', async () => {
  press('结束服务')
  await pass(700)
  fireEvent.press(screen.getByTestId('sheet-backdrop'), { nativeEvent: SPOT })
  for (const word of ['下一步', '提交']) {
    await pass(350)
    press('下一步')
    expect(screen.getByRole('button', { name: word })).toBeTruthy()
  }
})
