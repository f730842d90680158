import { useState } from 'react'

/** The address of each video that was started. */
export const playedVideos: string[] = []

export const phoneVideo = {
  VideoView: () => null,
  useVideoPlayer: (address: string) =>
    useState(() => ({
      play: () => void playedVideos.push(address),
      addListener: () => ({ remove() {} }),
    }))[0],
}
