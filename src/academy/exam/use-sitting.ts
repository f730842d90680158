import { useEffect, useEffectEvent, useLayoutEffect, useRef, useState } from 'react'
import { AppState } from 'react-native'
import { serverNow } from '@/core/api/server-clock'
import { Alert, dismissActiveDialog } from '@/core/dialogs/dialog-bus'
import { useAction } from '@/core/query/use-action'
import { storedJson } from '@/core/storage/stored-json'
import { useTicker } from '@/core/use-ticker'
import { submitExam } from '../study-requests'
import type { ExamResult } from '../study-types'
import type { Sitting } from './sitting'

/** The answers, the clock and the watch on departures of an exam, and its one hand-in. */
export function useSitting(sitting: Sitting, onResult: (result: ExamResult) => void) {
  const { taskId, endsAt, storeKey } = sitting
  const [answers, setAnswers] = useState(sitting.answers)
  // A dialog's button keeps the function that it was opened with.
  const latest = useRef(answers)
  useLayoutEffect(() => {
    latest.current = answers
    void storedJson.set(storeKey, answers)
  }, [answers, storeKey])

  const isHandedIn = useRef(false)
  const submit = useAction(
    async () => {
      const result = await submitExam(taskId, latest.current)
      isHandedIn.current = true
      void storedJson.remove(storeKey)
      return result
    },
    {
      failed: { title: '提示', otherwise: '交卷失败，请重试' },
      onDone(result) {
        // The warning or the question, if the paper went in by itself.
        dismissActiveDialog()
        onResult(result)
      },
    },
  )
  function handIn() {
    if (!isHandedIn.current) void submit.run()
  }

  // Ticks stand still in the background: each one reads the clock.
  const [seconds, setSeconds] = useState(() => secondsUntil(endsAt))
  const isOver = seconds === 0
  useTicker(!isOver && 1000, () => setSeconds(secondsUntil(endsAt)))
  const onTimeUp = useEffectEvent(handIn)
  useEffect(() => {
    if (isOver) onTimeUp()
  }, [isOver])

  useDepartures((count) => {
    if (count > 1) handIn()
    else Alert.alert('离开考试警告', '检测到您离开了考试界面，请专注答题。再次离开将自动交卷。')
  })

  return { answers, setAnswers, seconds, handIn, isHandingIn: submit.isBusy }
}

const secondsUntil = (time: number) => Math.max(0, Math.round((time - serverNow()) / 1000))

/**
 * Counts how often she leaves the app. An iPhone reports "inactive" and then "background" for one
 * departure: only the first counts.
 */
function useDepartures(onDeparture: (count: number) => void) {
  const tell = useEffectEvent(onDeparture)
  useEffect(() => {
    let count = 0
    let wasActive = AppState.currentState !== 'background' && AppState.currentState !== 'inactive'
    const watch = AppState.addEventListener('change', (state) => {
      const isActive = state === 'active'
      if (wasActive && !isActive) {
        count += 1
        tell(count)
      }
      wasActive = isActive
    })
    return () => watch.remove()
  }, [])
}
