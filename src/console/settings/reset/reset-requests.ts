import { write } from '@/core/api/request'

const RESET = '/api/v1/admin/seed/reset'
const ONCE = { method: 'POST', noRetry: true, skipRegionParam: true } as const

/** It takes long, and goes on when nobody waits for it: so it is never sent again. */
export const resetTestData = () => write(RESET, { ...ONCE, body: {}, timeout: 60_000 })
