import type { ComponentType, ReactNode } from 'react'
import type { StandInProps } from '@/core/ui/lazy-part'

export type PageProps = {
  /** The route's name in its navigator. */
  name: string
  /** Whether the page is the one in front. */
  isInFront: boolean
  /** Gives a route's title, where `PAGE_TITLES` has none. */
  titleOf?: (route: string) => string | undefined
  /** Stands for the page until its script is there, if not `PageFrame`. */
  StandIn?: ComponentType<StandInProps>
  /** The frame around the page is the "main" region already. */
  isInRegion?: boolean
  children: ReactNode
}

/** Stands around each page. Phones have every script, and tell by themselves of a new page. */
export const Page = ({ children }: PageProps) => children
