import * as Speech from 'expo-speech'

const VOICE = { language: 'zh-CN', pitch: 1, rate: 0.95 }

/**
 * Says a text with the device's own voice. It gives the end of the speech, which some voices never
 * report, or nothing where there is no voice.
 */
export function speak(text: string): Promise<void> | undefined {
  if (typeof document !== 'undefined' && !('speechSynthesis' in globalThis)) return undefined
  let end = () => {}
  const ended = new Promise<void>((resolve) => {
    end = () => resolve()
  })
  try {
    Speech.speak(text, { ...VOICE, onDone: end, onStopped: end, onError: end })
    return ended
  } catch {
    // A failure may pass: what would be spoken stands on the screen as well.
    return undefined
  }
}

export function stopSpeaking() {
  Speech.stop().catch(() => {})
}

let isPrimed = false

/**
 * Lets the device speak from now on. Call it within a tap: some devices stay silent until one has
 * made them speak.
 */
export function primeSpeechOnce() {
  if (isPrimed) return
  isPrimed = true
  void speak(' ')
  stopSpeaking()
}
