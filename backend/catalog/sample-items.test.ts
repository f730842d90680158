import { createBackend } from '../backend'
import { refuseUnsoundItem } from './desk/item-fields'
import { catalogItems } from './items'

test('every sample item can be saved in the editor as it is', () => {
  const items = createBackend().transact((db) => db(catalogItems).list())
  const refused = items.flatMap((item) => {
    try {
      refuseUnsoundItem(item, item)
      return []
    } catch (error) {
      return `${item.name}: ${error}`
    }
  })
  expect(refused).toEqual([])
})
