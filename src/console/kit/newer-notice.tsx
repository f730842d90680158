import { Notice } from './notice'

type Props = { form: { isOutdated?: boolean; takeNewer?: () => void } }

/** Leads a form on from what somebody else has saved meanwhile, and loses nothing of what was typed. */
export function NewerNotice({ form: { isOutdated, takeNewer } }: Props) {
  if (!isOutdated || !takeNewer) return null
  return (
    <Notice tone="warning" action={{ label: '查看最新内容', onPress: takeNewer }}>
      内容刚刚被更新过。查看后您填写的内容仍会保留。
    </Notice>
  )
}
