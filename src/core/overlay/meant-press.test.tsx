import { pass } from '@test/gestures'
import { Stack } from 'expo-router'
import { fireEvent, renderRouter, screen } from 'expo-router/testing-library'
import { useState } from 'react'
import { View } from 'react-native'
import { Button } from '../ui/button'
import { Press } from '../ui/press'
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
  const [isFolded, setFolded] = useState(true)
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
      <Press inRow label={isFolded ? '展开' : '收起'} onPress={() => setFolded(!isFolded)} />
      <Text>{`共 ${count} 份`}</Text>
    </View>
  )
}

const SPOT = { pageX: 200, pageY: 780 }
type Place = { pageX?: number; pageY?: number; detail?: number; pointerType?: string }
const MOVED_MOUSE = { pageX: 200, pageY: 800, detail: 1, pointerType: 'mouse' }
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

test('a second tap does nothing in the sheet that the first one has opened', async () => {
  press('结束服务')
  for (let taps = 0; taps < 3; taps++) {
    await pass(400)
    press('确认结束', { pageX: 215, pageY: 760 })
  }
  expect(done).not.toHaveBeenCalled()
  await pass(700)
  press('确认结束')
  expect(done).toHaveBeenCalledTimes(1)
})

test('who taps on and on is heard by what has risen, but not by the next row', async () => {
  const tapOn = async (label: string) => {
    for (let taps = 0; taps < 5; taps++) {
      await pass(500)
      press(label)
    }
  }
  press('派送林国栋')
  await pass(2000)
  await tapOn('派送何素珍')
  expect(done.mock.calls).toEqual([['林国栋']])

  await pass(700)
  press('结束服务')
  await tapOn('确认结束')
  expect(done).toHaveBeenLastCalledWith('确认结束')
})

test.each<[string, Place]>([
  ['at another place', { pageX: 200, pageY: 700 }],
  ['of a mouse that has moved, as to the first entry of a menu', MOVED_MOUSE],
  ['by a keyboard, which browsers place in the middle of the button', { ...SPOT, detail: 0 }],
  ['by a screen reader', {}],
])('a press %s counts at once', (_name, place) => {
  press('结束服务')
  press('确认结束', place)
  expect(done).toHaveBeenCalledTimes(1)
})

test('a button may be pressed as fast as one likes while it says the same but for a number', () => {
  press('加一份，已有 1 份')
  press('加一份，已有 2 份')
  expect(screen.getByText('共 3 份')).toBeTruthy()
})

test('what was closed lets go of what lay below it at once, but for the second half of a double tap', async () => {
  press('结束服务')
  await pass(700)
  fireEvent.press(screen.getByTestId('sheet-backdrop'), { nativeEvent: SPOT })
  await pass(200)
  press('加一份，已有 1 份')
  expect(screen.getByText('共 1 份')).toBeTruthy()
  await pass(200)
  press('加一份，已有 1 份')
  expect(screen.getByText('共 2 份')).toBeTruthy()
})

test('a row that was unfolded can be folded again after a glance', async () => {
  press('展开')
  await pass(700)
  press('收起')
  expect(screen.getByRole('button', { name: '展开' })).toBeTruthy()
})

test('a button that says something else by now waits to be seen', async () => {
  press('下一步')
  await pass(400)
  press('提交')
  expect(done).not.toHaveBeenCalled()
  await pass(700)
  press('提交')
  expect(done).toHaveBeenCalledWith('提交')
})

test('the row that moves up later, when the answer is there, is not meant either', async () => {
  press('派送林国栋')
  await pass(2100)
  press('派送何素珍')
  expect(done).toHaveBeenCalledTimes(1)
  await pass(700)
  press('派送何素珍')
  expect(done).toHaveBeenLastCalledWith('何素珍')
})
