const listeners = new Set<() => void>()

/** Hears of a press on the tab that is open already, until the returned function is called. */
export function onCaregiverTabReselect(listener: () => void) {
  listeners.add(listener)
  return () => void listeners.delete(listener)
}

export function emitCaregiverTabReselect() {
  for (const listener of listeners) listener()
}
