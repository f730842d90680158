import { useRef, useState } from 'react'

/** Does one thing at a time: what is pressed meanwhile does nothing. */
export function useSending() {
  const isRunning = useRef(false)
  const [isSending, setSending] = useState(false)

  async function send(work: () => Promise<unknown>) {
    // The state alone comes too late for the second press of a quick finger.
    if (isRunning.current) return
    isRunning.current = true
    setSending(true)
    try {
      await work()
    } finally {
      isRunning.current = false
      setSending(false)
    }
  }

  return { isSending, send }
}
