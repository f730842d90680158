import { createSignal } from '@/core/signal'

/** Tells every open assistant screen that stored conversations were deleted. */
export const { listen: onAiConversationsCleared, emit: emitAiConversationsCleared } = createSignal()
