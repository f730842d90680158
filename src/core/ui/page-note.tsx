import { Text } from './text'

/** One or two quiet lines above a list, which say what it is for. */
export function PageNote({ children }: { children: string }) {
  return <Text className="rounded-xl bg-line px-4 py-3 text-caption">{children}</Text>
}
