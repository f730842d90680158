import { lazyPart } from '@/core/ui/lazy-part'
import { Skeleton } from '@/core/ui/state-views'

/**
 * `MarkdownView` with a script of its own. The app and the console both show it: imported directly,
 * every visitor would load it.
 */
export const MarkdownView = lazyPart(
  async () => (await import('./markdown-view')).MarkdownView,
  <Skeleton className="h-96 w-full" />,
)
