import { lazyPart } from '@/core/ui/lazy-part'

/** An order's calls through a middle number; nothing while there are none. */
export const PrivacyRecordsCard = lazyPart(
  async () => (await import('./call-widgets')).PrivacyRecords,
)
