import { Notice } from './notice'

/** What `useForm` tells of a colleague's work on the same record. */
export type NewerForm = {
  isOutdated?: boolean
  takeNewer?: () => void
  overlap?: { showsTheirs: boolean; swap: () => void }
}

/**
 * Leads a form on from what somebody else has saved meanwhile, and loses nothing of what was typed.
 * Nothing while nobody has: it is also the `foot` of a `Drawer`.
 */
export function newerNotice({ isOutdated, takeNewer, overlap }: NewerForm) {
  if (isOutdated && takeNewer) {
    return (
      <Notice tone="warning" action={{ label: '查看最新内容', onPress: takeNewer }}>
        内容刚刚被更新过，您填写的不会丢失。
      </Notice>
    )
  }
  if (!overlap) return undefined
  return overlap.showsTheirs ? (
    <Notice tone="warning" action={{ label: '恢复我填写的', onPress: overlap.swap }}>
      现在显示的是同事保存的内容。
    </Notice>
  ) : (
    <Notice tone="warning" action={{ label: '看同事的内容', onPress: overlap.swap }}>
      有同事也改过，保存后以您填写的为准。
    </Notice>
  )
}
