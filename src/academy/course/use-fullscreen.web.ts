import { type RefObject, useSyncExternalStore } from 'react'

function subscribe(onChange: () => void) {
  document.addEventListener('fullscreenchange', onChange)
  return () => document.removeEventListener('fullscreenchange', onChange)
}

function leave() {
  if (document.fullscreenElement) document.exitFullscreen().catch(() => {})
}

/** The player's whole box fills the screen: the bare video element would offer seeking there. */
export function useFullscreen(box: RefObject<HTMLElement | null>) {
  const fillsScreen = useSyncExternalStore(subscribe, () => !!document.fullscreenElement)
  const enter = () => void box.current?.requestFullscreen().catch(() => {})
  const toggle = fillsScreen ? leave : enter
  return { fillsScreen, toggle: document.fullscreenEnabled ? toggle : undefined, leave }
}
