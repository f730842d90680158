import { entryIn } from '@/core/format/safe'
import type { LivenessSession, LivenessVerifyResult } from './liveness-requests'

type Actions = readonly string[] | null | undefined
type DigitCode = string | null | undefined

const DEFAULT_LIVENESS_ACTIONS = ['blink', 'nod', 'shake', 'open_mouth']

const LIVENESS_ACTION_PROMPT: Record<string, string> = {
  blink: '请眨眨眼',
  open_mouth: '请张张嘴',
  shake: '请左右摇头',
  nod: '请上下点头',
  shake_head: '请左右摇头',
  nod_head: '请上下点头',
}

const LIVENESS_ACTION_LABEL: Record<string, string> = {
  blink: '眨眼',
  open_mouth: '张嘴',
  shake: '左右摇头',
  nod: '上下点头',
  shake_head: '左右摇头',
  nod_head: '上下点头',
}

export const SUBMITTING_PROMPT = '核身完成，正在提交'

/** Gives a code's word from a table. One that the backend has made up since stands as itself. */
const wordIn = (table: Record<string, string>) => (code: string) => entryIn(table, code) ?? code

export const actionPrompt = wordIn(LIVENESS_ACTION_PROMPT)
export const actionLabel = wordIn(LIVENESS_ACTION_LABEL)
const shortLabel = wordIn({ ...LIVENESS_ACTION_LABEL, nod: '点头' })

export const actionsOrDefault = (actions: Actions) =>
  actions?.length ? actions : DEFAULT_LIVENESS_ACTIONS

/** Names a session's actions as a page lists them before the camera opens. */
export const listedActions = (actions: Actions) => actions?.map(shortLabel).join('、') || '无需动作'

/** Parts a code's digits: a voice reads "1 2 3 4" digit by digit, "1234" as one number. */
const spreadDigitCode = (code: DigitCode) => [...(code ?? '')].join(' ')

export const codePrompt = (code: DigitCode) => `请清晰念出口令：${spreadDigitCode(code)}`

export function introPrompt(actions: Actions, code: DigitCode) {
  const steps = actionsOrDefault(actions).map(actionPrompt).join('，')
  return `活体核身，请依次完成以下动作：${steps}${code ? `，并念出口令${spreadDigitCode(code)}` : ''}`
}

/** Gives all that a check may say. */
export const buildLivenessSpeechTexts = (actions: Actions, code: DigitCode) => [
  introPrompt(actions, code),
  ...new Set(actionsOrDefault(actions).map(actionPrompt).filter(Boolean)),
  ...(code ? [codePrompt(code)] : []),
  SUBMITTING_PROMPT,
  '很好',
  '请再来一次',
]

/** Counts the actions that were passed. An answer that lists none means all of the session's. */
export const passedCount = ({ actionResults }: LivenessVerifyResult, session: LivenessSession) =>
  actionResults?.length
    ? actionResults.filter(({ passed }) => passed).length
    : (session.actions?.length ?? 0)
