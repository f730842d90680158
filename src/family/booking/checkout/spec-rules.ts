import { safeArray } from '@/core/format/safe'
import type { CatalogItem, ItemSpec, SpecSelections } from '@/domain/catalog/catalog-item'

type Chosen = SpecSelections[string]

export const specsOf = ({ specs }: CatalogItem): ItemSpec[] => safeArray(specs)

export const chosenLabels = ({ key }: ItemSpec, chosen?: Chosen): string[] =>
  [chosen?.[key] ?? []].flat().filter(Boolean)

export const missingSpecs = (item: CatalogItem, chosen?: Chosen) =>
  specsOf(item).filter((spec) => spec.required && chosenLabels(spec, chosen).length === 0)

export const labelsOf = (specs: ItemSpec[]) => specs.map(({ label }) => label).join('、')

/** Says what is chosen for an item, or what is left to choose. */
export function specSummary(item: CatalogItem, chosen?: Chosen): string {
  const values = specsOf(item).map((spec) => chosenLabels(spec, chosen).join('、'))
  const summary = values.filter(Boolean).join(' · ')
  if (summary) return summary
  const missing = missingSpecs(item, chosen)
  return missing.length > 0 ? `请选择：${labelsOf(missing)}` : '点击选择规格'
}

/** Keeps several choices in the order in which they were made. */
export const inOrderOfChoice = (before: string[], now: string[]) => [
  ...before.filter((label) => now.includes(label)),
  ...now.filter((label) => !before.includes(label)),
]
