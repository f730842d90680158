/** What a person in front of the page notices. Times are in ms since it was asked for. */
export interface Seen {
  largestPaint: number
  blocking: number
  tapped: number
  /** For each key, how long it was until the next frame had been painted. */
  keys: number[]
  /** The text that is waited for, and when it had been painted. */
  awaited: string
  shown?: number
}

declare global {
  var seen: Seen
  /** The element that shows a text now; screens that lie under others show none. */
  var showing: (text: string) => HTMLElement | undefined
  /** Called within a frame: runs the first task after its layout and paint. */
  var afterPaint: (task: () => void) => void
}

/** Runs in the page before the app, so it can use nothing of this module, and name no function. */
export function watchPage(awaited: string) {
  globalThis.seen = { largestPaint: 0, blocking: 0, tapped: 0, keys: [], awaited }
  globalThis.showing = (text) => {
    const path = `//*[contains(text(), "${text}") or @aria-label = "${text}"]`
    const found = document.evaluate(path, document)
    for (let node = found.iterateNext(); node; node = found.iterateNext()) {
      if (node instanceof HTMLElement && node.checkVisibility()) return node
    }
    return undefined
  }

  // The start text of the page would pass for the largest paint before the app shows anything.
  const sheet = new CSSStyleSheet()
  sheet.replaceSync('#start { opacity: 0 }')
  document.adoptedStyleSheets = [sheet]

  new PerformanceObserver((list) => {
    for (const { startTime } of list.getEntries()) seen.largestPaint = startTime
  }).observe({ type: 'largest-contentful-paint', buffered: true })
  new PerformanceObserver((list) => {
    for (const { duration } of list.getEntries()) seen.blocking += duration - 50
  }).observe({ type: 'longtask', buffered: true })
  addEventListener('pointerdown', (event) => {
    seen.tapped = event.timeStamp
  })

  globalThis.afterPaint = (task) => void scheduler.postTask(task, { priority: 'user-blocking' })

  // Fields keep their keys to themselves: they are caught on the way down.
  addEventListener(
    'keydown',
    ({ timeStamp }) => {
      addEventListener(
        'input',
        () =>
          requestAnimationFrame(() =>
            afterPaint(() => seen.keys.push(performance.now() - timeStamp)),
          ),
        { capture: true, once: true },
      )
    },
    { capture: true },
  )

  let frame = 0
  new MutationObserver(() => {
    if (!seen.awaited) return
    cancelAnimationFrame(frame)
    frame = requestAnimationFrame(() => {
      if (!showing(seen.awaited)) return
      seen.awaited = ''
      afterPaint(() => {
        seen.shown = performance.now()
      })
    })
  }).observe(document, { attributes: true, characterData: true, childList: true, subtree: true })
}
