import type { Area } from '../core/platform'
import { collection, type Row } from '../core/store'

interface CartEntry extends Row {
  accountId: number
}

const cartEntries = collection<CartEntry>('cart_entries', ['accountId'])

export const cart: Area = {
  name: 'cart',
  routes(api) {
    api.get('/api/v1/mall/cart/count', 'family', ({ db, caller }) => ({
      count: db(cartEntries).count({ accountId: caller.id }),
    }))

    // Nothing can be ordered yet, so nobody has an address for deliveries.
    api.get('/api/v1/mall/addresses', 'family', () => [])
  },
}
