import { type AudioStatus, createAudioPlayer } from 'expo-audio'
import { setModeForPlaying } from './audio-mode'
import type { Sound, SoundStatus } from './sound-status'

/**
 * Does nothing: browsers play only what a tap began, and forget it while a request runs, but phones
 * do not mind.
 */
export function allowSound() {}

const PATIENCE_MS = 15_000

export async function openSound(url: string): Promise<Sound> {
  await setModeForPlaying()
  const player = createAudioPlayer(
    { uri: url },
    // An iPhone's audio session is that of recordings too: no sound may take it along.
    { updateInterval: 250, keepAudioSessionActive: true },
  )
  const release = () => {
    player.pause()
    // The library forgets the player by the one, and ends it by the other.
    player.remove()
    player.release()
  }

  const until = (isSo: (status: AudioStatus) => boolean) =>
    new Promise<void>((resolve, reject) => {
      const settle = (act: () => void) => {
        clearTimeout(timer)
        subscription.remove()
        act()
      }
      const timer = setTimeout(
        () => settle(() => reject(new Error('The sound does not come'))),
        PATIENCE_MS,
      )
      const subscription = player.addListener('playbackStatusUpdate', (status) => {
        if (status.error) settle(() => reject(new Error(`Unplayable sound: ${status.error}`)))
        else if (isSo(status)) settle(resolve)
      })
    })

  try {
    if (!player.isLoaded) await until(({ isLoaded }) => isLoaded)
  } catch (error) {
    release()
    throw error
  }
  return {
    getStatus: () => statusOf(player),
    onStatus: (listener) => {
      player.addListener('playbackStatusUpdate', (status) => listener(statusOf(status)))
    },
    start: async () => {
      const started = until(({ playing, didJustFinish }) => playing || didJustFinish)
      player.play()
      await started
    },
    pause: () => player.pause(),
    setSpeed(speed) {
      player.shouldCorrectPitch = true
      player.setPlaybackRate(speed)
    },
    seekTo: (position) => void player.seekTo(position / 1000),
    release,
  }
}

type Played = Pick<AudioStatus, 'isLoaded' | 'playing' | 'currentTime' | 'duration'>

const statusOf = (of: Played & { didJustFinish?: boolean }): SoundStatus => ({
  isLoaded: of.isLoaded,
  isPlaying: of.playing,
  position: of.currentTime * 1000,
  duration: of.duration > 0 ? of.duration * 1000 : undefined,
  hasFinished: of.didJustFinish ?? false,
})
