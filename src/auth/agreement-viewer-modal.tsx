import { lazyPart } from '@/core/ui/lazy-part'
import type { AgreementProps } from './agreement-reader'

const Reader = lazyPart(async () => (await import('./agreement-reader')).AgreementReader)

/** The text of one agreement, over the whole screen. */
export function AgreementViewerModal({
  visible,
  ...agreement
}: AgreementProps & { visible: boolean }) {
  return visible ? <Reader {...agreement} /> : null
}
AgreementViewerModal.screenRole = 'layer' as const
