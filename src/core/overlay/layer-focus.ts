/** The element of each layer that last had the focus: it gets it back when the layer above goes. */
const lastFocus = new WeakMap<Element, HTMLElement>()

export function rememberFocus(element: HTMLElement) {
  const layer = element.closest('[data-layer]')
  if (layer) lastFocus.set(layer, element)
}

export function giveFocusTo(layer: HTMLElement, isModal: boolean) {
  if (layer.contains(document.activeElement)) return
  const last = lastFocus.get(layer)
  const target = last?.isConnected ? last : isModal ? layer : undefined
  target?.focus({ preventScroll: true })
}
