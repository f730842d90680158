import type { ReactNode } from 'react'

const pulse = (element: HTMLElement | null) => {
  element?.animate([{ opacity: 1 }, { opacity: 0.35 }], {
    duration: 480,
    direction: 'alternate',
    iterations: Number.POSITIVE_INFINITY,
  })
}

export function Pulse({ children }: { children: ReactNode }) {
  return <div ref={pulse}>{children}</div>
}
