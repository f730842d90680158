import { type ComponentProps, createContext, use } from 'react'
import { NumberField } from '@/console/kit'

/** Whether whoever edits the form around a field may set its prices. */
export const PricingContext = createContext(true)

/** What families pay, or a limit of it. Who may edit all else of a form only reads it. */
export const PriceField = (props: ComponentProps<typeof NumberField>) => (
  <NumberField editable={use(PricingContext)} {...props} />
)
