import type { ReactNode } from 'react'

export function KeyboardRoot({ children }: { children: ReactNode }) {
  return children
}
