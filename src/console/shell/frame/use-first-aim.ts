import { useEffect } from 'react'

/**
 * Both halves of a double click belong to what the first one met. After it a row may have made room
 * for the next one, or a dialog may have opened under the pointer: the second half would decide on
 * a record that nobody has read, or close what has just been opened.
 */
export function useFirstAim() {
  useEffect(() => {
    // Phones have no page, and no double click.
    const page: Document | undefined = globalThis.document
    let aim: Element | null = null
    function judge(event: MouseEvent) {
      const met = (event.target as Element).closest('[tabindex], a, button')
      if (event.detail <= 1) aim = met
      else if (met !== aim) {
        event.stopImmediatePropagation()
        event.preventDefault()
      }
    }
    page?.addEventListener('click', judge, true)
    return () => page?.removeEventListener('click', judge, true)
  }, [])
}
