import { sidePart } from '@/core/ui/lazy-part'

/** An order's voice calls within the apps; nothing while there are none. */
export const CallRecordsCard = sidePart(async () => (await import('./call-widgets')).CallRecords)
