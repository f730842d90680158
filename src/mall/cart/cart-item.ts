/** An entry of the cart, with what holds for its goods today. Amounts are in yuan. */
export interface CartItem {
  id: number
  product_id: number
  name: string
  spec?: string
  price: number | string
  quantity: number
  stock: number
  image_url?: string
  /** Whether the entry goes to the checkout; the backend keeps it. */
  selected: boolean
  status: string
  review_status?: string
  sku_status?: string
  freight?: number | string
}
