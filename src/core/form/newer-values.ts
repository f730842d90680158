/** What `useForm` tells of somebody else's work on the same record. */
export type NewerForm = {
  isOutdated?: boolean
  takeNewer?: () => void
  overlap?: { showsTheirs: boolean; swap: () => void }
}

/**
 * Leads a form on from what somebody else has saved meanwhile, and loses nothing of what was typed.
 * Nothing while nobody has.
 */
export function newerValues({ isOutdated, takeNewer, overlap }: NewerForm, who: string) {
  if (isOutdated && takeNewer) {
    return {
      text: '内容刚刚被更新过，您填写的不会丢失。',
      action: { label: '查看最新内容', onPress: takeNewer },
    }
  }
  if (!overlap) return undefined
  return overlap.showsTheirs
    ? {
        text: `现在显示的是${who}保存的内容。`,
        action: { label: '恢复我填写的', onPress: overlap.swap },
      }
    : {
        text: `有${who}也改过，保存后以您填写的为准。`,
        action: { label: `看${who}的内容`, onPress: overlap.swap },
      }
}
