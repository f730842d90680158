import type { VideoPlayer, VideoView } from 'expo-video'

/** Only a browser's element knows whether the film may start, and has a poster of its own. */
export const play = async (player: VideoPlayer, _view: VideoView | null) => player.play()

export function setPoster(_view: VideoView | null, _coverUri: string | undefined) {}

export const leaveFullscreen = async (view: VideoView | null) => view?.exitFullscreen()
