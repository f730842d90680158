import * as Speech from 'expo-speech'

const VOICE = { language: 'zh-CN', pitch: 1, rate: 0.95 }

/** Says a text with the device's own voice, or nothing where there is none. */
export function speak(text: string) {
  try {
    Speech.speak(text, VOICE)
  } catch {
    // Whatever is spoken stands on the screen as well.
  }
}

let isPrimed = false

/** To be called within a tap: some devices stay silent until one has made them speak. */
export function primeSpeechOnce() {
  if (isPrimed) return
  isPrimed = true
  speak(' ')
  Speech.stop().catch(() => {})
}
