import { createSignal } from '@/core/signal'

/** The press on the tab that is open already. */
export const { listen: onCaregiverTabReselect, emit: emitCaregiverTabReselect } = createSignal()
