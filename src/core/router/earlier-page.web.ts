interface Navigation {
  currentEntry: { index: number } | null
  entries(): { sameDocument: boolean }[]
}

/**
 * After a reload the router knows only the screen in front, while the browser still has those below
 * it, a checkout with its items for one. Goes back there; false when there is none, or the browser
 * does not tell.
 */
export function backToEarlierPage() {
  const { navigation } = window as { navigation?: Navigation }
  const earlier = navigation?.entries()[(navigation.currentEntry?.index ?? 0) - 1]
  if (!earlier?.sameDocument) return false
  window.history.back()
  return true
}
