import { write } from '@/core/api/request'
import type { ResetPreview, ResetResult } from './reset-types'

const RESET = '/api/v1/admin/seed/reset'
const ONCE = { method: 'POST', noRetry: true, skipRegionParam: true } as const

export const RESET_KEY = ['test-data-reset']

export const previewReset = () =>
  write<ResetPreview>(RESET, { ...ONCE, body: { dryRun: true }, timeout: 30_000, needs: 'before' })

/** Resets the test data. It goes on when nobody waits for it, and so is never sent again. */
export const resetTestData = () =>
  write<ResetResult>(RESET, { ...ONCE, body: {}, timeout: 60_000, needs: 'after' })
