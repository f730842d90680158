/**
 * Lets the mouse press as a keyboard does: at once. A journey has read what it presses, however fast
 * it is, while the app drops a hasty press on what has just come under the pointer. Double clicks and
 * fingers stay what they are.
 */
export function pressUnhurriedly() {
  const { get } = Object.getOwnPropertyDescriptor(UIEvent.prototype, 'detail')!
  Object.defineProperty(UIEvent.prototype, 'detail', {
    get() {
      const clicks = get!.call(this)
      return clicks === 1 && this.pointerType === 'mouse' ? 0 : clicks
    },
  })
}
