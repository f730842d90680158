import { createContext, type ReactNode, useContext, useEffect, useState } from 'react'
import { useNewest } from '@/core/use-newest'
import { useAuth } from '@/session/auth-context'
import { readCartCount } from './cart-requests'

type Cart = { cartCount: number; refreshCartCount: () => Promise<void> }

const CartContext = createContext<Cart>({ cartCount: 0, refreshCartCount: async () => {} })

export const useCart = () => useContext(CartContext)

/** Counts the goods in the family's cart, for the badge of the cart tab. */
export function CartProvider({ children }: { children: ReactNode }) {
  const { token, role } = useAuth()
  const [cartCount, setCartCount] = useState(0)
  const { begin } = useNewest()

  async function refreshCartCount() {
    const isNewest = begin()
    // A badge that cannot be read stays away.
    const count = token && role === 'family' ? await readCartCount().catch(() => 0) : 0
    if (isNewest()) setCartCount(count)
  }

  // biome-ignore lint/correctness/useExhaustiveDependencies: read again for every login, not for every render
  useEffect(() => {
    const timer = setTimeout(refreshCartCount, 0)
    return () => clearTimeout(timer)
  }, [token, role])

  return <CartContext value={{ cartCount, refreshCartCount }}>{children}</CartContext>
}
