import type { RefObject } from 'react'
import type { View } from 'react-native'
import type { VideoPlayerHandle } from '@/content/player/video-player-view'

/** The player's own full screen serves on a phone, so there is no `toggle`. */
export function useFullscreen(
  _box: RefObject<View | null>,
  player: RefObject<VideoPlayerHandle | null>,
): { fillsScreen: boolean; toggle?: () => void; leave: () => void } {
  return {
    fillsScreen: false,
    toggle: () => player.current?.toggleFullscreen(),
    leave: () => player.current?.leaveFullscreen(),
  }
}
