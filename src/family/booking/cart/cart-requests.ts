import { read } from '@/core/api/request'

export async function readCartCount() {
  const { count } = await read<{ count?: unknown }>('/api/v1/mall/cart/count')
  return Number(count) || 0
}
