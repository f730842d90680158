import { useEffect, useRef, useState } from 'react'
import { showAlert } from '@/core/dialogs/dialog-bus'
import { chinaToday } from '@/core/format/china-time'
import { allowSound } from '@/device/sound/sound'
import type { Sound, SoundStatus } from '@/device/sound/sound-status'
import { pause, play, synthesize } from '@/device/sound/voice-player'
import type { ServiceOrder } from '@/domain/orders/service-order'
import { reminderText } from './voice-reminder'

type Phase = 'idle' | 'synthesizing' | 'playing' | 'paused'

/** Reads the reminder of an order's visit aloud; the next press stops it. */
export function useVoiceReminder(order: ServiceOrder) {
  const [phase, setPhase] = useState<Phase>('idle')
  /** How much of the reminder has been heard, 0 to 1. */
  const [progress, setProgress] = useState(0)
  const sound = useRef<Sound>(null)
  const isOpen = useRef(true)

  useEffect(() => {
    isOpen.current = true
    return () => {
      isOpen.current = false
      sound.current = null
      pause()
    }
  }, [])

  function follow(of: Sound, { isLoaded, isPlaying, hasFinished, ...times }: SoundStatus) {
    if (sound.current !== of || !isLoaded) return
    if (hasFinished) {
      sound.current = null
      setPhase('idle')
      setProgress(0)
    } else {
      setPhase(isPlaying ? 'playing' : 'paused')
      setProgress(times.duration ? times.position / times.duration : 0)
    }
  }

  async function read() {
    setPhase('synthesizing')
    allowSound()
    try {
      const url = await synthesize(reminderText(order, chinaToday()))
      // Nobody could stop it any more.
      if (!isOpen.current) return
      const started = await play(url)
      if (!isOpen.current) return
      sound.current = started
      started.onStatus((status) => follow(started, status))
      setPhase('playing')
      follow(started, started.getStatus())
    } catch {
      if (!isOpen.current) return
      setPhase('idle')
      void showAlert('提示', '语音合成失败，请稍后重试')
    }
  }

  function handleTts() {
    if (phase === 'synthesizing') return
    if (!sound.current) return void read()
    sound.current = null
    pause()
    setPhase('paused')
  }

  return { phase, progress, handleTts }
}

export type VoiceReminder = ReturnType<typeof useVoiceReminder>
