// What a user does on a screen, and waits for. Every screen test takes its gestures from here.
import type { Platform } from '@backend/core/platform'
import { act, fireEvent, screen, waitFor, within } from 'expo-router/testing-library'

type Name = string | RegExp
type Element = ReturnType<typeof screen.getByText>

// The handler's promise is not awaited: what a press begins may wait for the next press.
const touch = (element: Element) => act(async () => void fireEvent.press(element))

/**
 * Waits for a control. Of several with one name the last is meant: sheets and dialogs lie above
 * their screen.
 */
const control = async (name: Name, role: string) =>
  (await screen.findAllByRole(role, { name, disabled: false })).at(-1)!

/** Presses a control as soon as it is there and enabled: `press('保存')`, `press('我的', 'tab')`. */
export const press = async (name: Name, role = 'button') => touch(await control(name, role))

/** Presses twice before the screen is drawn again, as a shaky finger does. */
export async function pressTwice(name: Name, role = 'button') {
  const element = await control(name, role)
  await act(async () => {
    fireEvent.press(element)
    fireEvent.press(element)
  })
}

/**
 * Presses with a finger that stays where it is: a control that has come to lie there is meant only
 * by who has had time to see it.
 */
export async function pressOnSpot(name: Name, role = 'button') {
  const element = await control(name, role)
  await act(async () => void fireEvent.press(element, { nativeEvent: { pageX: 195, pageY: 780 } }))
}

/** Presses on a text, where it is only a part of its control's name, as on a card. */
export const pressText = async (text: Name) => touch((await screen.findAllByText(text)).at(-1)!)

export const choose = (name: Name) => press(name, 'radio')

export const tick = (name: Name) => press(name, 'checkbox')

export async function switchTo(name: Name, isOn: boolean) {
  const element = await control(name, 'switch')
  // The consoles' switch is pressed; the platform's tells its new value.
  const checked = element.props['aria-checked'] ?? element.props.accessibilityState?.checked
  if (`${element.type}` === 'View') return checked === isOn ? undefined : touch(element)
  await act(async () => void fireEvent(element, 'valueChange', isOn))
}

/**
 * Finds the text field with this label, or else with this placeholder. It must be on screen
 * already.
 */
export function field(name: Name) {
  const labelled = screen.queryAllByLabelText(name).filter(({ type }) => `${type}` === 'TextInput')
  const found = labelled.at(-1) ?? screen.queryAllByPlaceholderText(name).at(-1)
  if (!found) throw new Error(`No text field has the label or placeholder ${name}.`)
  return found
}

/** Waits for a text field, as in a form that is read anew when it opens. */
export const seeField = (name: Name) => waitFor(() => void field(name))

/** Replaces what stands in a field. */
export const type = (name: Name, text: string) => void fireEvent.changeText(field(name), text)

export const textIn = (name: Name): string => field(name).props.value

/** Presses the keyboard's return key in a field. */
export const pressReturn = (name: Name) =>
  act(async () => void fireEvent(field(name), 'submitEditing'))

/** Waits until a text is on screen, once or more often. */
export const see = async (text: Name) => (await screen.findAllByText(text)).at(-1)!

/** Waits until a text has left the screen. */
export const gone = (text: Name) =>
  waitFor(() => expect(screen.queryAllByText(text).length).toBe(0))

export const arriveAt = (path: string) => waitFor(() => expect(screen).toHavePathname(path))

const inDialog = () => within(screen.getByTestId('dialog-host'))

/** Waits for a dialog, and gives the queries that look only into it. */
export const dialog = () => waitFor(inDialog)

/** Presses a button of the dialog, whatever the screen below it offers. */
export const answer = async (button: Name) =>
  touch(await waitFor(() => inDialog().getByRole('button', { name: button })))

/** Waits for a dialog with this title or text, and closes it: by its last button, unless said. */
export async function told(text: Name, button?: Name) {
  await waitFor(() => inDialog().getAllByText(text))
  await (button ? answer(button) : touch(inDialog().getAllByRole('button').at(-1)!))
}

/** Lets time pass, for what the clock itself brings about: a poll, a countdown. */
export const pass = (ms: number) => act(() => jest.advanceTimersByTimeAsync(ms))

/**
 * Lets the next `reads` reads of a path fail, each with its second attempt. A "*" may end the path.
 */
export const failRead = ({ levers }: Pick<Platform, 'levers'>, path: string, reads = 1) =>
  levers.planFault({ path, method: 'GET', status: 500, times: 2 * reads })

/**
 * Answers the next request of a path with a wireless network's login page: status 200, but no JSON.
 */
export const answerWithLoginPage = (
  { levers }: Pick<Platform, 'levers'>,
  path: string,
  method?: string,
) => levers.planFault({ path, method, status: 200, body: '<html>请先登录无线网络</html>' })

/**
 * Names a retry, but not the sidebar's "版本未知 · 点击重试": it stands in every console without a build.
 */
const RETRY = /^(?!.*版本未知).*(重试|重新加载)/s

/** Waits until a failed read shows, with its retry. */
export const seeFailure = () => control(RETRY, 'button')

export const retry = () => press(RETRY)

/** Sits through the countdown of a liveness check, after which the camera opens by itself. */
export async function faceCamera() {
  await see('请正脸对准镜头，倒计时结束自动开始')
  await pass(5000)
}
