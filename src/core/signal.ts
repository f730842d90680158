/** Something that happens outside React, and whoever wants to hear of it. */
export function createSignal() {
  const listeners = new Set<() => void>()
  return {
    /** Calls `listener` at each `emit`, until the returned function is called. */
    listen(listener: () => void) {
      listeners.add(listener)
      return () => void listeners.delete(listener)
    },
    emit() {
      for (const listener of [...listeners]) listener()
    },
  }
}
