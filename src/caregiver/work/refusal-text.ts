import { ApiError } from '@/core/api/api'

/** The backend's own words for a refusal; `otherwise` stands for an answer that never came. */
export const refusalText = (error: unknown, otherwise = '请重试') =>
  error instanceof ApiError ? error.message : otherwise
