import { sidePart } from '@/core/ui/lazy-part'

/** An order's calls through a middle number; nothing while there are none. */
export const PrivacyRecordsCard = sidePart(
  async () => (await import('./call-widgets')).PrivacyRecords,
)
