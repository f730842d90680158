import type { Pixel } from './projection'

/** Moves an element within its layer. */
export function put(element: HTMLElement, { x, y }: Pixel) {
  element.style.transform = `translate(${x}px,${y}px)`
}
