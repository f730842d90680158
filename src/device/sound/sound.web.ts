import { within } from '@/core/within'
import type { Sound } from './sound-status'

const PATIENCE_MS = 15_000

let allowed: HTMLAudioElement | undefined

/**
 * Allows a sound that comes only after a request. Call it within the tap: some browsers would
 * refuse the sound then, but not to an element that the tap itself has touched.
 */
export function allowSound() {
  allowed = new Audio()
  allowed.load()
}

export async function openSound(url: string): Promise<Sound> {
  const element = allowed ?? new Audio()
  allowed = undefined
  element.src = url

  const getStatus = () => ({
    isLoaded: element.readyState >= HTMLMediaElement.HAVE_CURRENT_DATA,
    isPlaying: !element.paused && !element.ended,
    position: element.currentTime * 1000,
    duration: Number.isFinite(element.duration) ? element.duration * 1000 : undefined,
    hasFinished: element.ended,
  })
  return {
    getStatus,
    onStatus(listener) {
      for (const event of ['playing', 'pause', 'timeupdate', 'ended']) {
        element.addEventListener(event, () => listener(getStatus()))
      }
    },
    async start() {
      // The start has a limit: browsers wait for minutes on a dead line.
      const outcome = await within(PATIENCE_MS, element.play())
      if (outcome === 'timeout') throw new Error('The sound does not come')
    },
    pause: () => element.pause(),
    setSpeed(speed) {
      // Loading sets the rate back to its default.
      element.defaultPlaybackRate = speed
      element.playbackRate = speed
    },
    seekTo(position) {
      element.currentTime = position / 1000
    },
    release() {
      element.removeAttribute('src')
      element.load()
    },
  }
}
