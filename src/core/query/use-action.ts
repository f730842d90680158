import { useEffect, useRef, useState } from 'react'
import { apiErrorText, failureText } from '@/core/api/api'
import { confirmAsync, showActions, showAlert } from '@/core/dialogs/dialog-bus'
import { leaveFreely } from '@/core/router/safe-router'
import { safeToast } from '@/core/toast/toast'
import { useIsConsole } from '@/core/ui/phone-column'
import { reloadShown } from './query-client'

/**
 * What the user is told. A text alone is a toast. A title with its text is a dialog, but in a console
 * only after a failure: a success is a toast there, for it must not stop the clerk. `toast` says
 * otherwise: `false` marks what has to be read.
 */
export type Message = string | { title: string; text?: string; toast?: boolean }

/**
 * Tells why an action has failed: the backend's reason, or `otherwise` where it has none. Without a
 * title it is a toast.
 */
type Reason = { title?: string; otherwise: string; toast?: boolean }

type Question = string | { title: string; text?: string; yes?: string; no?: string; danger?: true }

// biome-ignore lint/suspicious/noConfusingVoidType: a function that has told the user itself gives nothing
type Worded<Args extends unknown[], Words> = Words | ((...args: Args) => Words | undefined | void)

export type Failed<Input = unknown> = Worded<[unknown, Input], Message | Reason>

type Options<Input, Result> = {
  /** The question that is asked first. */
  confirm?: Worded<[Input], Question>
  /** What is told after a success, also to a user who has left the screen. */
  done?: Worded<[Result, Input], Message>
  /**
   * What is told after a failure. A text alone is short for `{ title: text, otherwise: '请重试' }`. A
   * function tells failures apart, or deals with them itself. Without either, a toast words the
   * failure by its kind.
   */
  failed?: Failed<Input>
  /**
   * Closes, resets or leads on, and no page with unsaved input asks about that. Only while the
   * component is there: who has left stays where he is.
   */
  onDone?: (result: Result, input: Input) => void
  /** False for what changes nothing that a screen shows, such as sending a code. */
  reload?: boolean
  /** Allows one run at a time for each input, such as a row's id: other rows need not wait. */
  perInput?: boolean
}

/**
 * The one way to write. One run at a time: what is pressed meanwhile does nothing. Afterwards the
 * screen is read again, without waiting for that, and also after a failure, for perhaps only the
 * answer was lost. `run` never fails: it tells whether the work was done.
 */
export function useAction<Result, Input = void>(
  work: (input: Input) => Promise<Result>,
  { confirm, done, failed, onDone, reload = true, perInput }: Options<Input, Result> = {},
) {
  // The state alone comes too late for the second press of a quick finger.
  const underWay = useRef(new Set<unknown>())
  const isConsole = useIsConsole()
  const isMounted = useRef(true)
  const [running, setRunning] = useState<{ input: Input }[]>([])
  useEffect(() => {
    isMounted.current = true
    return () => {
      isMounted.current = false
    }
  }, [])

  async function run(input: Input): Promise<boolean> {
    const turn = perInput ? input : undefined
    if (underWay.current.has(turn)) return false
    // The action is not busy while it asks: a dialog that another one replaces never answers.
    const question = worded(confirm, input)
    if (question && (!(await ask(question)) || underWay.current.has(turn))) return false

    underWay.current.add(turn)
    const mine = { input }
    setRunning((all) => [...all, mine])
    const outcome = await settle(work, input)
    underWay.current.delete(turn)
    setRunning((all) => all.filter((one) => one !== mine))
    if (reload) void reloadShown()

    if ('error' in outcome) {
      tell('error', failureMessage(failed, outcome.error, input))
      return false
    }
    tell('success', worded(done, outcome.result, input), isConsole)
    if (isMounted.current) leaveFreely(() => onDone?.(outcome.result, input))
    return true
  }

  return {
    run,
    isBusy: running.length > 0,
    /** What is being worked on: tells which row's button is the busy one. */
    input: running.at(-1)?.input,
  }
}

async function settle<Input, Result>(work: (input: Input) => Promise<Result>, input: Input) {
  try {
    return { result: await work(input) } as { result: Result }
  } catch (error) {
    return { error } as { error: unknown }
  }
}

const worded = <Args extends unknown[], Words extends Message | Reason | Question>(
  words: Worded<Args, Words> | undefined,
  ...args: Args
) => (typeof words === 'function' ? words(...args) : words) || undefined

function failureMessage<Input>(failed: Failed<Input> | undefined, error: unknown, input: Input) {
  if (failed === undefined) return apiErrorText(error)
  const words =
    typeof failed === 'string'
      ? { title: failed, otherwise: '请重试' }
      : worded(failed, error, input)
  if (typeof words !== 'object' || !('otherwise' in words)) return words
  const text = failureText(error, words.otherwise)
  return words.title === undefined ? text : { title: words.title, text, toast: words.toast }
}

function tell(type: 'success' | 'error', message: Message | undefined, asToast = false) {
  if (!message) return
  if (typeof message === 'string') safeToast(type, message)
  else if (message.toast ?? asToast) safeToast(type, message.title, message.text)
  else void showAlert(message.title, message.text)
}

function ask(question: Question) {
  if (typeof question === 'string') return confirmAsync(question)
  const { title, text, yes = '确定', no = '取消', danger } = question
  if (!danger) return confirmAsync(title, text, yes, no)
  return new Promise<boolean>((resolve) =>
    showActions(title, text, [
      { text: no, style: 'cancel', onPress: () => resolve(false) },
      { text: yes, style: 'destructive', onPress: () => resolve(true) },
    ]),
  )
}
