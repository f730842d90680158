/**
 * Lets the mouse press as a keyboard does: at once. A journey has read what it presses, however fast
 * it is, while the app drops a hasty press on what has just come under the pointer. Double clicks and
 * fingers stay what they are.
 */
export function pressUnhurriedly() {
  const { get } = Object.getOwnPropertyDescriptor(UIEvent.prototype, 'detail')!
  Object.defineProperty(PointerEvent.prototype, 'detail', {
    configurable: true,
    get() {
      const clicks = get!.call(this)
      return clicks === 1 && this.pointerType === 'mouse' ? 0 : clicks
    },
  })
}

/** Lets the mouse press as a hand does again, on a page that has to drop a hasty press. */
export const pressHastily = () => void Reflect.deleteProperty(PointerEvent.prototype, 'detail')
