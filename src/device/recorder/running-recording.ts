import { createSignal } from '@/core/signal'
import type { Microphone } from './take'

/**
 * The one recording of the app. It belongs to no screen, so that no step back ends it. This file
 * stays free of the microphone's own code: every visitor loads it with the login.
 */
export interface Recording {
  /** The id of the account that records. */
  owner: string
  /** The id of what is recorded. */
  subject: number
  /** Missing while the microphone cannot be had. The recording goes on as soon as it can. */
  microphone?: Microphone
  /** The user keeps the microphone from the app. */
  isRefused?: boolean
}

let running: Recording | undefined
let stopping: Promise<unknown> = Promise.resolve()
const changes = createSignal()

export const runningRecording = () => running

export const subscribeRecording = changes.listen

export function setRunningRecording(recording: Recording | undefined) {
  running = recording
  noteRecording()
}

/** Tells the listeners that the microphone may hear, or no longer. */
export const noteRecording = changes.emit

/** Ends the recording. What was recorded stays on the device. Never fails. */
export async function stopRecording() {
  if (running) {
    stopping = running.microphone?.stop() ?? stopping
    setRunningRecording(undefined)
  }
  await stopping
}
