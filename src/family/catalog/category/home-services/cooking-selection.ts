import { centsToYuan, yuanToCents } from '@/core/format/format'
import { safeArray, safeNumber } from '@/core/format/safe'
import type { CatalogItem, CookingOption, SpecSelections } from '@/domain/catalog/catalog-item'

/** How the family wants a dish. */
export interface CookingSelection {
  dinerKey?: string
  ingredientKey?: string
  /** The keys of the tastes, in the order in which they were chosen. */
  tasteKeys: string[]
}

export const cookingOptionsOf = ({ item_meta }: CatalogItem) => ({
  diners: safeArray(item_meta?.dinerOptions),
  ingredients: safeArray(item_meta?.ingredientOptions),
  tastes: safeArray(item_meta?.tasteOptions),
})

/** Gives what was touched, and the first option of everything else. */
export function getCookingSel(item: CatalogItem, touched?: CookingSelection): CookingSelection {
  const { diners, ingredients } = cookingOptionsOf(item)
  return {
    dinerKey: touched?.dinerKey ?? diners[0]?.key,
    ingredientKey: touched?.ingredientKey ?? ingredients[0]?.key,
    tasteKeys: touched?.tasteKeys ?? [],
  }
}

function chosenOptions(item: CatalogItem, { dinerKey, ingredientKey }: CookingSelection) {
  const { diners, ingredients } = cookingOptionsOf(item)
  const find = (options: CookingOption[], key?: string) => options.find((one) => one.key === key)
  return { diner: find(diners, dinerKey), ingredient: find(ingredients, ingredientKey) }
}

export function calcCookingPrice(item: CatalogItem, selection: CookingSelection): number {
  const { diner, ingredient } = chosenOptions(item, selection)
  const surcharge = safeNumber(diner?.priceDelta) + safeNumber(ingredient?.priceDelta)
  return centsToYuan(yuanToCents(item.price) + surcharge)
}

/** Writes the choice as a note that travels with the order. */
export function cookingRemark(item: CatalogItem, selection: CookingSelection): string {
  const { diner, ingredient } = chosenOptions(item, selection)
  const tastes = selection.tasteKeys.length > 0 ? `[口味:${selection.tasteKeys.join('/')}]` : ''
  return `[人数:${diner?.label ?? ''}][食材:${ingredient?.label ?? '厨师备食材'}]${tastes}`
}

/** Writes the choice as the dish's specifications, by which the checkout prices it. */
export function cookingSpecs(item: CatalogItem, selection: CookingSelection): SpecSelections {
  const { diner, ingredient } = chosenOptions(item, selection)
  const chosen = {
    diners: diner?.label,
    ingredients: ingredient?.label,
    tastes: selection.tasteKeys.length > 0 ? selection.tasteKeys : undefined,
  }
  const known = Object.entries(chosen).filter(
    ([key, value]) => value !== undefined && item.specs?.some((spec) => spec.key === key),
  )
  return { [item.id]: Object.fromEntries(known) as Record<string, string | string[]> }
}
