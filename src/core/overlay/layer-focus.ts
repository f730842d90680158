// Browsers forget where the keyboard was when its element goes: the next Tab starts at the top of
// the page, and who listens is told nothing.

type Place = {
  element: HTMLElement
  /** The row of a list that holds the element, and where it stood. */
  row: Element | null
  list: Element | null
  at: number
}

const ROW = '[role=row], [role=listitem]'
const LIST = '[role=table], [role=list]'
const CONTROL = ':is(a[href], button, input, select, textarea, [tabindex="0"]):not(:disabled)'
const PAGE = '[data-page]'
const HEADING = '[role=heading]'

/** Where the keyboard last was, in each layer and on each page. */
const places = new WeakMap<Element, Place>()
/** What last had the focus, until somebody clicks beside everything. */
let latest: HTMLElement | undefined
/** The page that was led to while it was loading and had no heading yet. */
let waiting: HTMLElement | undefined

const isShown = (element: Element) => element.getClientRects().length > 0
const shownIn = (area: Element, selector: string) =>
  [...area.querySelectorAll<HTMLElement>(selector)].find(isShown)

function rememberFocus(element: HTMLElement) {
  latest = element
  if (element !== waiting) waiting = undefined
  const row = element.closest(ROW)
  const list = row?.closest(LIST) ?? null
  const at = row && list ? [...list.querySelectorAll(ROW)].indexOf(row) : -1
  for (const area of [element.closest('[data-layer]'), element.closest(PAGE)]) {
    if (area && area !== element) places.set(area, { element, row, list, at })
  }
}

/**
 * The place to go on from: where the keyboard was, its row, or the row that has moved up into the
 * place of one that is done.
 */
function placeIn(area: Element) {
  const { element, row, list, at } = places.get(area) ?? {}
  if (!element) return undefined
  if (element.isConnected && isShown(element) && !element.matches(':disabled')) return element
  const rows = list?.isConnected ? [...list.querySelectorAll(ROW)] : []
  const next = row?.isConnected ? row : (rows[at ?? -1] ?? rows.at(-1))
  if (!next || !isShown(next)) return undefined
  return next.matches(CONTROL) ? (next as HTMLElement) : shownIn(next, CONTROL)
}

function focusOn(target: HTMLElement) {
  if (!target.matches(CONTROL) && !target.hasAttribute('tabindex')) target.tabIndex = -1
  target.focus({ preventScroll: true })
}

export function giveFocusTo(layer: HTMLElement, isModal: boolean) {
  if (layer.contains(document.activeElement)) return
  const target = placeIn(shownIn(layer, PAGE) ?? layer) ?? (isModal ? layer : undefined)
  if (target) focusOn(target)
}

function leadTo(page: HTMLElement, target = shownIn(page, HEADING)) {
  waiting = target ? undefined : page
  focusOn(target ?? page)
}

/** Leads the keyboard and a screen reader to a page: to where they were on it, or to its heading. */
export function goToPage(page: HTMLElement) {
  const place = placeIn(page)
  // A phone would open its keyboard over the page.
  const isTyped = place?.matches('input, textarea') && matchMedia('(pointer: coarse)').matches
  leadTo(page, isTyped ? undefined : place)
}

/** Leads past what stands around every page. */
export function skipToPage() {
  const page = shownIn(document.body, PAGE)
  if (page) leadTo(page)
}

/** Finds a new place when the element that had the focus is gone. */
function mendFocus() {
  const { activeElement } = document
  const isLost = activeElement === document.body
  const isWaiting = waiting && activeElement === waiting && waiting.querySelector(HEADING)
  if (!latest || !(isLost || isWaiting)) return
  if (isLost && latest.isConnected && isShown(latest)) {
    latest = undefined
    return
  }
  const layers = [...document.querySelectorAll<HTMLElement>('[data-layer]:not([data-layer=toast])')]
  const layer = layers.findLast((other) => !other.inert && isShown(other))
  const page = layer && shownIn(layer, PAGE)
  if (page) goToPage(page)
  else if (layer) giveFocusTo(layer, layer.role === 'dialog')
}

/** Keeps the keyboard where the work is, until the result is called. */
export function keepFocus() {
  const remember = (event: FocusEvent) => rememberFocus(event.target as HTMLElement)
  document.addEventListener('focusin', remember)
  const observer = new MutationObserver(mendFocus)
  observer.observe(document.body, { childList: true, subtree: true })
  return () => {
    document.removeEventListener('focusin', remember)
    observer.disconnect()
  }
}
