import type { CatalogItem, SpecSelections } from '@/domain/catalog/catalog-item'

/**
 * Says how dishes are wanted, in words for their cook. The options say it when they are known;
 * `remark` is what the screen before has written down.
 */
export function dishRemark(
  selected: readonly CatalogItem[],
  selections: SpecSelections,
  remark: string,
): string {
  const notes = selected.flatMap(({ id, name }) => {
    const { diners, ingredients, tastes } = selections[id] ?? {}
    const parts = Object.entries({ 人数: diners, 食材: ingredients, 口味: tastes })
      .map(([label, chosen]) => [label, [chosen ?? []].flat().join('/')])
      .filter(([, value]) => value)
      .map(([label, value]) => `[${label}:${value}]`)
    return parts.length > 0 ? [{ name, text: parts.join('') }] : []
  })
  if (notes.length > 1) return notes.map(({ name, text }) => `${name}${text}`).join('；')
  return notes[0]?.text ?? remark
}
