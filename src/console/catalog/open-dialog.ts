import { createContext, use } from 'react'
import type { ConsultBusiness, ItemRow } from './catalog-types'

/** The dialogs of the catalogue screen. One is open at a time; `CatalogDialogs` draws it. */
export type CatalogDialog =
  /** Creates an item when it gets none, or a copy with id 0; `block` is where a new one starts. */
  | { kind: 'editor'; item?: ItemRow; scope?: 'hq' | 'city'; block?: number }
  | { kind: 'tiers'; item: ItemRow }
  | { kind: 'city-pricing' }
  | { kind: 'price-log' }
  | { kind: 'consult-cities'; business: ConsultBusiness }
  | { kind: 'delete'; item: ItemRow }
  /** The city with which the dialog begins, or the one item that it is about. */
  | { kind: 'batch-auth'; cityId?: number; item?: ItemRow }

export const OpenDialogContext = createContext<(dialog: CatalogDialog) => void>(() => {})

export const useOpenDialog = () => use(OpenDialogContext)
