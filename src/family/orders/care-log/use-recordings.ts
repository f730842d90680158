import { useEffect, useRef, useState } from 'react'
import { safeToast } from '@/core/toast/toast'
import { allowSound, openSound } from '@/device/sound/sound'
import type { Sound } from '@/device/sound/sound-status'

interface Player {
  sound?: Sound
  /** Counts the presses: a recording that comes after another was asked for is not played. */
  turn: number
}

/** Plays one recording of several at a time. */
export function useRecordings() {
  const [playing, setPlaying] = useState<number | null>(null)
  const player = useRef<Player>({ turn: 0 })
  useEffect(() => () => stop(player.current), [])

  async function toggleRecording(url: string, index: number) {
    // A call may have silenced it; one that is still loading counts as heard.
    const isHeard = index === playing && player.current.sound?.getStatus().isPlaying !== false
    stop(player.current)
    if (isHeard) return setPlaying(null)
    setPlaying(index)
    const { turn } = player.current
    const isWanted = () => turn === player.current.turn
    allowSound()
    try {
      const sound = await openSound(url)
      if (!isWanted()) return sound.release()
      player.current.sound = sound
      sound.onStatus(({ hasFinished }) => {
        if (hasFinished && isWanted()) setPlaying(null)
      })
      await sound.start()
    } catch {
      if (!isWanted()) return
      stop(player.current)
      setPlaying(null)
      safeToast('error', '录音播放失败，请稍后重试')
    }
  }

  return { playing, toggleRecording }
}

function stop(player: Player) {
  const { sound } = player
  player.turn += 1
  player.sound = undefined
  try {
    sound?.release()
  } catch {
    // It is forgotten all the same.
  }
}
