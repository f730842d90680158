/** The element of each layer that last had the focus: it gets it back when the layer above goes. */
const lastFocus = new WeakMap<Element, { element: HTMLElement; row: Element | null }>()

export function rememberFocus(element: HTMLElement) {
  const layer = element.closest('[data-layer]')
  if (layer) lastFocus.set(layer, { element, row: element.closest('[role=row]') })
}

export function giveFocusTo(layer: HTMLElement, isModal: boolean) {
  if (layer.contains(document.activeElement)) return
  const { element, row } = lastFocus.get(layer) ?? {}
  // What a row's button has done often takes that button away: the keyboard stays in the row.
  const last = element?.isConnected ? element : row?.querySelector('button')
  const target = last?.isConnected ? last : isModal ? layer : undefined
  target?.focus({ preventScroll: true })
}
