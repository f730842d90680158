import type { CourseRichBlock } from '@/content/courses/rich-blocks'
import type { Fields } from '../core/body'

export const listOf = (sent: unknown): unknown[] => (Array.isArray(sent) ? sent : [])

/** How the pictures and the texts of a block are read. */
type Readers = Record<'picture' | 'text', (sent: unknown) => string>

/** A block of the consoles' rich text; one of an unknown kind is a paragraph. */
export function richBlockOf(sent: Fields, { picture, text }: Readers): CourseRichBlock {
  const { kind } = sent
  if (kind === 'hr') return { kind }
  if (kind === 'image') return { kind, src: picture(sent.src), caption: text(sent.caption) }
  if (kind === 'ul' || kind === 'ol') return { kind, items: listOf(sent.items).map(text) }
  const isMarked = kind === 'h2' || kind === 'h3' || kind === 'quote'
  return { kind: isMarked ? kind : 'p', text: text(sent.text) }
}
