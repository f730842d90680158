import { safeArray, safeNumber } from '@/core/format/safe'
import type { MallProduct, MallSku } from './mall-product'

const JOINT = ' / '

/**
 * Gives a SKU as it can be bought: of one that is off sale nothing is left, whatever lies in the
 * store.
 */
const sellable = (sku: MallSku): MallSku => (sku.status === 'on' ? sku : { ...sku, stock: 0 })

const skusOf = ({ skus, price, stock }: MallProduct): [MallSku, ...MallSku[]] => {
  const [first, ...others] = safeArray(skus).map(sellable)
  return first
    ? [first, ...others]
    : [{ id: null, specName: '默认', price, stock: safeNumber(stock), status: 'on' }]
}

const canBeBought = ({ stock }: MallSku) => safeNumber(stock) > 0

export const isSoldOut = (product: MallProduct) => !skusOf(product).some(canBeBought)

/** Gives the chosen SKU; until there is a choice, the first that can be bought. */
export function currentSku(product: MallProduct, chosenId?: number | null) {
  const skus = skusOf(product)
  return skus.find(({ id }) => id === chosenId) ?? skus.find(canBeBought) ?? skus[0]
}

export const picturesOf = ({ image_urls, image_url }: MallProduct) =>
  [...new Set(image_urls?.length ? image_urls : [image_url])].filter((one): one is string => !!one)

interface Dimension {
  name: string
  values: {
    value: string
    isChosen: boolean
    /** Whether the value can be had in any combination, not only in the chosen one. */
    isAvailable: boolean
    /**
     * The SKU that the value names together with the rest of the choice. Where there is none, the one
     * that can be bought and keeps most of it.
     */
    sku?: MallSku
  }[]
}

/** Gives what the sheet offers to choose from, while `current` is chosen. */
export function dimensionsOf(product: MallProduct, current: MallSku): Dimension[] {
  const skus = skusOf(product)
  const given = safeArray(product.spec_dimensions)
  // The parts of a SKU's name, one for each dimension. The whole names are the values of one when
  // none is given.
  const partsOf = ({ specName }: MallSku) => (given.length ? specName.split(JOINT) : [specName])
  const fallback = skus.length > 1 ? [{ name: '', values: skus.map((sku) => sku.specName) }] : []
  const chosen = partsOf(current)
  return (given.length ? given : fallback)
    .map(({ name, values }, at) => ({
      name: name || '规格',
      values: safeArray(values)
        .filter(Boolean)
        .map((value) => {
          const wanted = Object.assign([...chosen], { [at]: value }).join(JOINT)
          const kept = (sku: MallSku) =>
            partsOf(sku).filter((part, place) => part === chosen[place]).length
          const [nearest] = skus
            .filter((sku) => canBeBought(sku) && partsOf(sku)[at] === value)
            .sort((a, b) => kept(b) - kept(a))
          return {
            value,
            isChosen: chosen[at] === value,
            isAvailable: nearest !== undefined,
            sku: skus.find(({ specName }) => specName === wanted) ?? nearest,
          }
        }),
    }))
    .filter(({ values }) => values.length > 0)
}

export function parametersOf(product: MallProduct) {
  const days = product.delivery_days ?? ''
  return Object.entries({
    品牌: product.brand,
    产地: product.origin,
    材质: product.material,
    适用人群: product.applicable_people,
    使用场景: product.usage_scene,
    发货时效: days === '' ? '' : `${days}天`,
    质保期限: product.warranty,
  }).filter(([, value]) => value)
}
