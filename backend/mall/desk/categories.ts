import type { MallCategory } from '@/mall/console/mall-types'
import { ownOr404, Refusal } from '../../core/answer'
import { choiceField, type Fields, numberField, requiredText } from '../../core/body'
import { pick } from '../../core/pick'
import type { Area } from '../../core/platform'
import type { Db } from '../../core/store'
import { refuseOutdated, versionOf } from '../../core/versions'
import { cityNameOf } from '../../location/cities'
import { type CategoryRecord, mallCategories, mallProducts } from '../product-record'
import {
  isSeen,
  MALL_EDITORS,
  MALL_HQ_EDITORS,
  MALL_READERS,
  savingCity,
  seenCategories,
} from './rights'

const CATEGORIES = '/api/v1/admin/mall/categories'

const WRITTEN = ['name', 'sort', 'status'] as const

export const mallCategoryDesk: Area = {
  name: 'mall-category-desk',
  routes(api) {
    api.get(CATEGORIES, MALL_READERS, (call) =>
      seenCategories(call).map(
        (category): MallCategory => ({
          ...pick(category, ['id', ...WRITTEN, 'required_quals']),
          version: versionOf(pick(category, WRITTEN)),
          source: category.city_id ? 'city' : 'hq',
          city_id: category.city_id ?? null,
          city_name: cityNameOf(call.db, category.city_id),
        }),
      ),
    )

    api.post(CATEGORIES, { ...MALL_HQ_EDITORS, action: '新增商城类目' }, ({ db, body, logAs }) => {
      const fields = categoryFields(body)
      refuseTaken(db, fields.name, undefined)
      logAs(fields.name)
      return pick(db(mallCategories).insert({ ...fields, required_quals: [] }), ['id'])
    })

    api.put(`${CATEGORIES}/:id`, { ...MALL_EDITORS, action: '保存商城类目' }, (call) => {
      const { db, params, body, logAs } = call
      const city_id = savingCity(call)
      const stored = ownOr404(db(mallCategories).get(Number(params.id)), (one) => isSeen(call, one))
      refuseOutdated(call.request, pick(stored, WRITTEN))
      const fields = categoryFields(body)
      const isCopy = city_id !== undefined && stored.city_id === undefined
      const isRenamed = fields.name !== stored.name
      if (isRenamed) refuseTaken(db, fields.name, city_id ?? stored.city_id)
      logAs(fields.name)
      if (isCopy) {
        // The requirements are headquarters', whatever was sent: a city cannot drop a licence.
        const copy =
          db(mallCategories).find({ city_id, name: fields.name }) ??
          db(mallCategories).insert({ ...fields, city_id, required_quals: stored.required_quals })
        return pick(copy, ['id'])
      }
      const { other_names = [] } = stored
      db(mallCategories).update(stored.id, {
        ...fields,
        other_names: isRenamed ? [stored.name, ...other_names] : other_names,
      })
      if (isRenamed) takeProductsAlong(db, stored, fields.name)
      return pick(stored, ['id'])
    })

    api.delete(
      `${CATEGORIES}/:id`,
      { ...MALL_HQ_EDITORS, action: '删除商城类目' },
      ({ db, params, logAs }) => {
        const { id, name } = ownOr404(db(mallCategories).get(Number(params.id)), () => true)
        db(mallCategories).remove(id)
        logAs(name)
      },
    )
  },
}

function categoryFields(body: Fields) {
  const name = requiredText(body.name, 20, '类目名称')
  return {
    name,
    sort: numberField(body.sort ?? 0, { least: -1_000_000 }, '排序不正确'),
    status: choiceField(body.status, ['on', 'off'], '状态不正确'),
  }
}

/** The categories of that name that headquarters, or else a city, can choose. */
const namesakes = (db: Db, name: string, cityId: number | undefined) =>
  db(mallCategories).count({ name }, ({ city_id }) => city_id === undefined || city_id === cityId)

function refuseTaken(db: Db, name: string, cityId: number | undefined) {
  // The shop's chip for all goods has this name.
  if (name === '全部' || namesakes(db, name, cityId) > 0) {
    throw new Refusal(409, 'NAME_TAKEN', `已有名为「${name}」的类目`)
  }
}

/** Products know their category by its name: those that the old one no longer leads to one follow. */
function takeProductsAlong(db: Db, old: CategoryRecord, category: string) {
  for (const { id, city_id } of db(mallProducts).list({ category: old.name })) {
    const wasInIt = old.city_id === undefined || old.city_id === city_id
    if (wasInIt && namesakes(db, old.name, city_id) === 0) db(mallProducts).update(id, { category })
  }
}
