import { write } from '@/core/api/request'
import { openSound } from '@/device/sound/sound'
import type { Sound } from '@/device/sound/sound-status'

const TTS_VOICE_TYPE = 1001

/** The one voice of the app, while it speaks. */
let current: Sound | null = null
let turn = 0

/** The address of a text that is read aloud. */
export async function synthesize(text: string): Promise<string> {
  const body = { text, voiceType: TTS_VOICE_TYPE }
  const answer = await write<{ audioUrl?: string }>('/api/v1/tts/synthesize', {
    body,
  })
  if (!answer.audioUrl) throw new Error('empty audioUrl')
  return answer.audioUrl
}

export async function play(url: string): Promise<Sound> {
  pause()
  const mine = turn
  const sound = await openSound(url)
  if (mine !== turn) {
    // Stopped, or followed by another one, before there was anything to hear.
    sound.release()
    throw new Error('The sound is no longer wanted')
  }
  current = sound
  try {
    await sound.start()
  } catch (error) {
    if (current === sound) pause()
    throw error
  }
  return sound
}

/** Stops and forgets what is playing, or about to. */
export function pause() {
  turn++
  const sound = current
  current = null
  try {
    if (sound && isHeard(sound)) sound.pause()
    sound?.release()
  } catch {
    // The sound is forgotten all the same.
  }
}

export function isPlaying(): boolean {
  try {
    return current !== null && isHeard(current)
  } catch {
    return false
  }
}

function isHeard(sound: Sound) {
  const { isLoaded, isPlaying: isOn } = sound.getStatus()
  return isLoaded && isOn
}
