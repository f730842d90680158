import type { VideoPlayer, VideoView } from 'expo-video'

type Element = HTMLVideoElement & { webkitExitFullscreen?(): void }

const elementOf = (view: VideoView | null): Element | undefined => view?.nativeRef.current

/** Starts the video. A browser may refuse, and only its element tells. */
export const play = async (player: VideoPlayer, view: VideoView | null) =>
  (elementOf(view) ?? player).play()

export function setPoster(view: VideoView | null, coverUri: string | undefined) {
  if (coverUri) elementOf(view)?.setAttribute('poster', coverUri)
  else elementOf(view)?.removeAttribute('poster')
}

export async function leaveFullscreen(view: VideoView | null) {
  // An iPhone's browser has a full screen of its own kind.
  if (!document.fullscreenElement) elementOf(view)?.webkitExitFullscreen?.()
  else await view?.exitFullscreen()
}
