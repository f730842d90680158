import { useState } from 'react'
import type { CatalogItem } from '@/domain/catalog/catalog-item'
import { type CookingSelection, getCookingSel } from './cooking-selection'

/** Holds the choices for every dish, for as long as the category page is open. */
export function useCooking() {
  const [touched, setTouched] = useState<Record<number, CookingSelection>>({})
  const change = (id: number, of: (old: CookingSelection) => Partial<CookingSelection>) =>
    setTouched((all) => {
      const old = all[id] ?? { tasteKeys: [] }
      return { ...all, [id]: { ...old, ...of(old) } }
    })

  return {
    getCookingSel: (item: CatalogItem) => getCookingSel(item, touched[item.id]),
    setCookingSel: (id: number, part: Partial<CookingSelection>) => change(id, () => part),
    toggleTaste: (id: number, taste: string) =>
      change(id, ({ tasteKeys }) => ({
        tasteKeys: tasteKeys.includes(taste)
          ? tasteKeys.filter((one) => one !== taste)
          : [...tasteKeys, taste],
      })),
  }
}

export type Cooking = ReturnType<typeof useCooking>
