import { Text } from '@/core/ui/text'

/** A title above several cards that belong together. */
export function GroupTitle({ children }: { children: string }) {
  return (
    <Text role="heading" aria-level={2} className="-mb-1 text-lead font-semibold">
      {children}
    </Text>
  )
}
