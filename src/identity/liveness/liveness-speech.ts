import { within } from '@/core/within'
import type { Sound } from '@/device/sound/sound-status'
import { pause, play } from '@/device/sound/voice-player'
import { speak, stopSpeaking } from '@/device/speech/local-speech'
import { synthesizePrompt } from './liveness-requests'

/** How long there is to do what a prompt has asked for, in ms. */
const SPEECH_GAP_MS = 2000
/** How long a prompt may last, in ms: some voices never report their end. */
const LONGEST_PROMPT_MS = 30_000

type Options = {
  /** Called once, also when nothing was spoken. */
  onDone?: () => void
  /** Called when the device has no voice at all. */
  onUnavailable?: () => void
}

/** The addresses of the prompts by their texts. */
const addresses = new Map<string, string>()
let queue = Promise.resolve()
/** Counts the stops: what was queued before one stays unsaid. */
let stops = 0
/** Belongs to the newest prompt; aborted when that is no longer wanted. */
let newest = new AbortController()

async function addressOf(text: string) {
  const address = addresses.get(text) ?? (await synthesizePrompt(text))
  if (!address) throw new Error('The prompt has no sound')
  addresses.set(text, address)
  return address
}

export function prefetchLivenessSpeech(texts: readonly string[]) {
  for (const text of texts) if (text.trim()) addressOf(text.trim()).catch(() => {})
}

/**
 * Says a prompt in the backend's voice and waits for its end; failing that, hands it to the
 * device's own. False when nothing was said. Never fails.
 */
export async function speakLiveness(prompt: string, { onDone, onUnavailable }: Options = {}) {
  const text = prompt.trim()
  const end = (wasSaid: boolean) => {
    onDone?.()
    return wasSaid
  }
  if (!text) return end(false)

  newest.abort()
  newest = new AbortController()
  const { signal } = newest
  try {
    const address = await addressOf(text)
    if (signal.aborted) return end(false)
    await within(LONGEST_PROMPT_MS, endOf(await play(address), signal))
  } catch {
    if (signal.aborted) return end(false)
    const speech = speak(text)
    if (!speech) {
      onUnavailable?.()
      return end(false)
    }
    void within(LONGEST_PROMPT_MS, speech).then(() => onDone?.())
    return true
  }
  return end(true)
}

const endOf = (sound: Sound, signal: AbortSignal) =>
  new Promise<void>((resolve) => {
    if (signal.aborted || sound.getStatus().hasFinished) return resolve()
    signal.addEventListener('abort', () => resolve())
    sound.onStatus(({ hasFinished }) => hasFinished && resolve())
  })

/** Says a prompt after those queued before, and pauses after it. */
export function speakLivenessSerial(
  text: string,
  { gapMs = SPEECH_GAP_MS, onDone, onUnavailable }: Options & { gapMs?: number } = {},
) {
  const stopsBefore = stops
  const step = async () => {
    if (stops === stopsBefore) {
      await speakLiveness(text, { onUnavailable })
      await new Promise((resolve) => setTimeout(resolve, gapMs))
    }
    onDone?.()
  }
  queue = queue.then(step, step)
  return queue
}

/** Forgets what was queued: the next prompts wait for none of it. */
export function resetLivenessSpeechQueue() {
  queue = Promise.resolve()
}

export function stopLivenessSpeech() {
  stops++
  newest.abort()
  pause()
  stopSpeaking()
}
