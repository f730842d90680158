import { queryOptions } from '@tanstack/react-query'
import { path, readList, write } from '@/core/api/request'
import { queryClient } from '@/core/query/query-client'
import { type Market, toggleFavorite } from '../product/product-requests'
import type { CartItem } from './cart-item'

const CART = '/api/v1/mall/cart'

/** A number of pieces of one SKU; `skuId` is null for a product that has none. */
export interface WantedItem {
  productId: number
  skuId: number | null
  spec: string
  quantity: number
}

const KEY = ['mall', 'cart']

export const readCart = (market: Market) => readList<CartItem>(CART, { query: market })

export const cartItems = (cityId: number | null) =>
  queryOptions({ queryKey: [...KEY, cityId], queryFn: () => readCart({ cityId }) })

export const addToCart = (body: WantedItem & { cityId: number | null }) => write(CART, { body })

/** Shows a change at once: the next press goes on from it, without waiting for the reload. */
const show = (change: (items: CartItem[]) => CartItem[]) =>
  queryClient.setQueriesData<CartItem[]>({ queryKey: KEY }, (items) => items && change(items))

type Change = { quantity: number } | { selected: boolean }

const showChange = (ids: number[], change: Change) =>
  show((items) => items.map((item) => (ids.includes(item.id) ? { ...item, ...change } : item)))

export async function updateItem(id: number, change: Change) {
  await write(path`${CART}/${id}`, { method: 'PUT', body: change })
  showChange([id], change)
}

export async function selectItems({ ids, selected }: { ids: number[]; selected: boolean }) {
  showChange(ids, { selected })
  const updates = ids.map((id) => updateItem(id, { selected }))
  // The cart is read again afterwards: none may still be under way then.
  await Promise.allSettled(updates)
  await Promise.all(updates)
}

/** Deletes entries one after the other, up to the first failure. */
export async function deleteItems(items: CartItem[]) {
  for (const { id } of items) {
    await write(path`${CART}/${id}`, { method: 'DELETE' })
    show((all) => all.filter((item) => item.id !== id))
  }
}

/**
 * Makes favourites of entries. Only what has become one leaves the cart. For the rest this fails.
 */
export async function moveToFavorites(items: CartItem[]) {
  const failures = new Map<number, unknown>()
  for (const id of new Set(items.map(({ product_id }) => product_id))) {
    try {
      // The request toggles: one that was a favourite already needs it twice.
      if (!(await toggleFavorite(id)) && !(await toggleFavorite(id))) throw new Error()
    } catch (error) {
      failures.set(id, error)
    }
  }
  await deleteItems(items.filter(({ product_id }) => !failures.has(product_id)))
  if (failures.size > 0) throw [...failures.values()][0]
}
