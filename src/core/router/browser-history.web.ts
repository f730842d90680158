// The browser tells neither which way the user went through its history nor whether it was the
// user at all. So each entry is stamped with its place, and the app's own steps are noted. This has
// to run before the router writes its first entry.

type Place = {
  /** How many pages lie below; 0 for the page on which the visit began. */
  depth: number
  /**
   * A spare entry lies below the first page, so that "back" stays in this document and can be
   * caught.
   */
  hasSpare?: boolean
}

const SPARE: Place = { depth: -1 }

const { history } = window
const push = history.pushState.bind(history)
const replace = history.replaceState.bind(history)
const go = history.go.bind(history)

const entryNow = (otherwise: Place) => ({
  state: history.state,
  url: window.location.href,
  place: (history.state?.place ?? otherwise) as Place,
})

/** The entry whose screen is shown. */
let shown = entryNow({ depth: 0 })
/** The depth to which the app itself is going. */
let ownGoal: number | undefined
let isReturning = false
/** Who catches the back button. The last one has it. */
let catchers: (() => void)[] = []

function write(how: typeof push, state: object, place: Place, url?: string | URL | null) {
  how({ ...state, place }, '', url)
  shown = entryNow(place)
}

history.pushState = (state, _, url) => write(push, state, { depth: shown.place.depth + 1 }, url)
history.replaceState = (state, _, url) => write(replace, state, shown.place, url)
history.go = (steps = 0) => {
  ownGoal = shown.place.depth + steps
  go(steps)
}

// The visit has come back from another site, onto the spare entry.
if (shown.place.depth === SPARE.depth) write(replace, shown.state, { depth: 0 })

window.addEventListener('popstate', (event) => {
  const from = shown.place.depth
  const onBack = catchers.at(-1)
  // An entry without a stamp is new: a link to a part of the page.
  const reached = entryNow({ depth: from + 1 })
  const to = reached.place.depth
  const isOwn = to === ownGoal
  const hasReturned = isReturning && to === from
  ownGoal = undefined
  isReturning = false

  if (hasReturned) {
    event.stopImmediatePropagation()
    onBack?.()
  } else if (onBack && to < from && !isOwn) {
    // The step is undone, unseen by the router: its history stays exactly as it was.
    event.stopImmediatePropagation()
    isReturning = true
    go(from - to)
  } else if (to === SPARE.depth) {
    event.stopImmediatePropagation()
    passSpare()
  } else {
    shown = reached
    if (onBack) laySpare()
  }
})

function laySpare() {
  const { state, place } = shown
  if (place.depth > 0 || place.hasSpare) return
  write(replace, state, SPARE)
  write(push, state, { depth: 0, hasSpare: true })
}

/**
 * Steps over the spare entry, which is no page: who comes from the first page means to leave, who
 * jumps here means that page.
 */
function passSpare() {
  if (shown.place.depth > 0) return go(1)
  write(replace, shown.state, { depth: 0 }, shown.url)
  go(-1)
}

/**
 * Hands the browser's back button to `onBack`, and leaves no page, until the result is called. A
 * layer has it before any page, whichever came first: a question lies above the page that asks it.
 */
export function catchBackButton(onBack: () => void, by: 'layer' | 'page' = 'layer') {
  catchers = by === 'layer' ? [...catchers, onBack] : [onBack, ...catchers]
  laySpare()
  return () => {
    catchers = catchers.filter((other) => other !== onBack)
  }
}

/** Lets the browser ask before it closes or reloads the tab, until the result is called. */
export function holdTab() {
  const ask = (event: Event) => event.preventDefault()
  window.addEventListener('beforeunload', ask)
  return () => window.removeEventListener('beforeunload', ask)
}

/** Does what the back button does when nobody catches it. */
export const passBackButton = () => history.go(-1)

/**
 * Goes back to the page that the browser has below; false when there is none. After a reload the
 * router knows only the screen in front, while the browser still has those below it, a checkout
 * with its items for one.
 */
export function backToEarlierPage() {
  const { depth } = shown.place
  if (depth <= 0) return false
  // The browser takes a moment: a second press means the same page.
  if (ownGoal !== depth - 1) history.go(-1)
  return true
}
