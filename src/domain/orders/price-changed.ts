import { ApiError } from '@/core/api/api'

/** Whether nothing was bought because the price is another one than was shown. */
export const isPriceChanged = (error: unknown) =>
  error instanceof ApiError && error.data?.code === 'PRICE_CHANGED'
