import { useEffect, useRef, useState } from 'react'
import { allowSound, openSound } from './sound'
import type { Sound } from './sound-status'

interface Player {
  sound?: Sound
  /** The place of the recording in the list. */
  index?: number
  /** Counts the presses: a recording that comes after another was asked for is not played. */
  turn: number
  speed?: number
}

/** Plays one recording of several at a time: from its start, or with `resumes` where it was paused. */
export function useRecordings(onFailure: (error: unknown) => void, { resumes = false } = {}) {
  const [playing, setPlaying] = useState<number | null>(null)
  const [speed, setSpeed] = useState(1)
  const player = useRef<Player>({ turn: 0 })
  useEffect(() => () => stop(player.current), [])

  /**
   * Plays or pauses a recording. `addressOf` is asked at each start, for addresses expire; without
   * one nothing plays.
   */
  async function toggleRecording(index: number, addressOf: () => Promise<string | undefined>) {
    // A call may have silenced it; one that is still loading counts as heard.
    const isHeard = index === playing && player.current.sound?.getStatus().isPlaying !== false
    const held = resumes && index === player.current.index ? player.current.sound : undefined
    if (held?.getStatus().isLoaded) return isHeard ? pause(held) : resume(held, index)
    stop(player.current)
    if (isHeard) return setPlaying(null)
    setPlaying(index)
    const { turn } = player.current
    const isWanted = () => turn === player.current.turn
    allowSound()
    try {
      const url = await addressOf()
      if (!isWanted()) return
      if (!url) return setPlaying(null)
      const sound = await openSound(url)
      if (!isWanted()) return sound.release()
      player.current.sound = sound
      player.current.index = index
      if (player.current.speed) sound.setSpeed(player.current.speed)
      sound.onStatus(({ hasFinished }) => {
        if (!hasFinished || !isWanted()) return
        stop(player.current)
        setPlaying(null)
      })
      await sound.start()
    } catch (error) {
      if (isWanted()) fail(error)
    }
  }

  function pause(sound: Sound) {
    sound.pause()
    setPlaying(null)
  }

  async function resume(sound: Sound, index: number) {
    setPlaying(index)
    await sound.start().catch((error) => player.current.sound === sound && fail(error))
  }

  function fail(error: unknown) {
    stop(player.current)
    setPlaying(null)
    onFailure(error)
  }

  /** Changes the speed of what is heard now, and of what is played later. */
  function changeSpeed(next: number) {
    setSpeed(next)
    player.current.speed = next
    player.current.sound?.setSpeed(next)
  }

  function rewind(ms: number) {
    const { sound } = player.current
    sound?.seekTo(Math.max(0, sound.getStatus().position - ms))
  }

  return { playing, toggleRecording, speed, changeSpeed, rewind }
}

function stop(player: Player) {
  const { sound } = player
  player.turn += 1
  player.sound = undefined
  try {
    sound?.release()
  } catch {
    // The sound is forgotten all the same.
  }
}
