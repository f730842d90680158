import { createContext, type ReactNode, useContext, useEffect, useRef, useState } from 'react'
import { api } from '@/core/api/api'
import { useAuth } from '@/session/auth-context'

type Cart = { cartCount: number; refreshCartCount: () => Promise<void> }

const CartContext = createContext<Cart>({ cartCount: 0, refreshCartCount: async () => {} })

export const useCart = () => useContext(CartContext)

/** How many goods lie in the family's cart: the badge of the cart tab. */
export function CartProvider({ children }: { children: ReactNode }) {
  const { token, role } = useAuth()
  const [cartCount, setCartCount] = useState(0)
  const latest = useRef(0)

  async function refreshCartCount() {
    const mine = ++latest.current
    const count = token && role === 'family' ? await readCount() : 0
    if (mine === latest.current) setCartCount(count)
  }

  // biome-ignore lint/correctness/useExhaustiveDependencies: read again for every login, not for every render
  useEffect(() => {
    const timer = setTimeout(refreshCartCount, 0)
    return () => clearTimeout(timer)
  }, [token, role])

  return <CartContext value={{ cartCount, refreshCartCount }}>{children}</CartContext>
}

async function readCount() {
  try {
    const answer = await api<{ count?: unknown } | null>('/api/v1/mall/cart/count')
    return Number(answer?.count) || 0
  } catch {
    return 0
  }
}
