import type { ReactTestRendererNode } from 'react-test-renderer'

let drawn: () => ReactTestRendererNode | ReactTestRendererNode[] | null = () => null

/** Tells how to see what the test has drawn. */
export function watchTexts(read: typeof drawn) {
  drawn = read
}

/**
 * Fails when a text stands in a view and not in `Text`: a phone ends the app over it, while browsers
 * and the tests' renderer draw it.
 */
export function checkTexts() {
  const loose = [drawn()].flat().flatMap(looseTexts)
  drawn = () => null
  expect(loose).toEqual([])
}

function looseTexts(node: ReactTestRendererNode | null): string[] {
  if (!node || typeof node === 'string') return []
  return (node.children ?? []).flatMap((child) =>
    node.type === 'View' && typeof child === 'string' ? child : looseTexts(child),
  )
}
