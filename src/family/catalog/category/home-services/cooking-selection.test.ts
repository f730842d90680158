import { act, renderHook } from '@testing-library/react-native'
import type { CatalogItem } from '@/domain/catalog/catalog-item'
import { calcCookingPrice, cookingRemark, cookingSpecs } from './cooking-selection'
import { useCooking } from './use-cooking'

const option = (label: string, priceDelta = 0) => ({ key: `key ${label}`, label, priceDelta })
const spec = (key: string) => ({ key, label: key, options: [] })
const dish = {
  id: 5,
  price: 88,
  specs: [spec('diners'), spec('ingredients'), spec('tastes')],
  item_meta: {
    dinerOptions: [option('2人'), option('4人', 3000)],
    ingredientOptions: [option('自备'), option('有机', 50)],
    tasteOptions: ['少盐', '微辣'],
  },
} as Partial<CatalogItem> as CatalogItem

test('a dish costs, notes and orders what is chosen, beginning with the first options', () => {
  const { result } = renderHook(useCooking)
  const chosen = () => result.current.getCookingSel(dish)
  expect(calcCookingPrice(dish, chosen())).toBe(88)
  expect(cookingRemark(dish, chosen())).toBe('[人数:2人][食材:自备]')
  expect(cookingSpecs(dish, chosen())).toEqual({ 5: { diners: '2人', ingredients: '自备' } })

  act(() => result.current.toggleTaste(5, '微辣'))
  act(() => result.current.toggleTaste(5, '少盐'))
  act(() => result.current.setCookingSel(5, { dinerKey: 'key 4人' }))
  expect(cookingRemark(dish, chosen())).toBe('[人数:4人][食材:自备][口味:微辣/少盐]')
  act(() => result.current.toggleTaste(5, '微辣'))
  act(() => result.current.setCookingSel(5, { ingredientKey: 'key 有机' }))
  expect(calcCookingPrice(dish, chosen())).toBe(118.5)
  expect(cookingSpecs(dish, chosen())).toEqual({
    5: { diners: '4人', ingredients: '有机', tastes: ['少盐'] },
  })
})

test('a dish without options has its own price', () => {
  const plain = { id: 6, price: '60', item_meta: { dinerOptions: null } } as unknown as CatalogItem
  const { result } = renderHook(useCooking)
  const selection = result.current.getCookingSel(plain)
  expect(calcCookingPrice(plain, selection)).toBe(60)
  expect(cookingRemark(plain, selection)).toBe('[人数:][食材:厨师备食材]')
  expect(cookingSpecs(plain, selection)).toEqual({ 6: {} })
})
