import { lazyPart } from '@/core/ui/lazy-part'

/** An order's voice calls within the apps; nothing while there are none. */
export const CallRecordsCard = lazyPart(async () => (await import('./call-widgets')).CallRecords)
