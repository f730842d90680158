import { IS_CAREGIVER } from '../flavor'

/** Writes a page's title on the browser's tab, which a screen reader says first. */
export function nameTab(title: string | undefined) {
  if (title) document.title = `${title} · 晴禾乐居${IS_CAREGIVER ? '护理端' : ''}`
}
