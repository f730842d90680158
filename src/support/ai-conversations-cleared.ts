const listeners = new Set<() => void>()

/** Tells every open assistant screen that stored conversations were deleted. */
export function emitAiConversationsCleared() {
  for (const listener of [...listeners]) listener()
}

export function onAiConversationsCleared(listener: () => void) {
  listeners.add(listener)
  return () => void listeners.delete(listener)
}
