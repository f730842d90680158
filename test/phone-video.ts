import { type Ref, useEffect, useImperativeHandle, useState } from 'react'

/** The address of each video that was started. */
export const playedVideos: string[] = []

/** The players on the screen, the newest last. */
export const shownPlayers: PhonePlayer[] = []

class PhonePlayer {
  status = 'readyToPlay'
  playing = false
  currentTime = 0
  duration = 200
  isFullscreen = false
  private readonly listeners = new Set<{ event: string; hear: (news: object) => void }>()

  constructor(readonly address: string) {}

  addListener(event: string, hear: (news: object) => void) {
    const listener = { event, hear }
    this.listeners.add(listener)
    return { remove: () => this.listeners.delete(listener) }
  }

  play() {
    playedVideos.push(this.address)
    this.setPlaying(true)
  }

  pause() {
    this.setPlaying(false)
  }

  /** Plays the video, or drags it, to that second. */
  reach(second: number) {
    this.currentTime = second
    this.tell('timeUpdate', {})
  }

  fail() {
    this.tell('statusChange', { status: 'error', error: { message: 'broken' } })
  }

  private setPlaying(isPlaying: boolean) {
    if (this.playing === isPlaying) return
    this.playing = isPlaying
    this.tell('playingChange', { isPlaying })
  }

  private tell(name: string, news: object) {
    for (const { event, hear } of [...this.listeners]) if (event === name) hear(news)
  }
}

function VideoView({ player, ref }: { player: PhonePlayer; ref?: Ref<object> }) {
  useEffect(() => {
    shownPlayers.push(player)
    return () => void shownPlayers.splice(shownPlayers.indexOf(player), 1)
  }, [player])
  useImperativeHandle(ref, () => ({
    enterFullscreen: async () => Object.assign(player, { isFullscreen: true }),
    exitFullscreen: async () => Object.assign(player, { isFullscreen: false }),
  }))
  return null
}

export const phoneVideo = {
  VideoView,
  useVideoPlayer: (address: string, setUp?: (player: PhonePlayer) => void) =>
    useState(() => {
      const player = new PhonePlayer(address)
      setUp?.(player)
      return player
    })[0],
}
