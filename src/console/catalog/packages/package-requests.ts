import { queryOptions } from '@tanstack/react-query'
import { create, path, readList, write } from '@/core/api/request'
import { changesOf } from '@/core/form/changes'
import { type PackageForm, packageBody } from './package-form'
import type { CityPackageRow, PackageRow } from './package-types'

const PACKAGES = '/api/v1/admin/catalog/packages'
const CITY_PACKAGES = '/api/v1/admin/city-packages'

export const cityPackages = queryOptions({
  queryKey: ['console', 'catalog', 'city-packages'],
  queryFn: () => readList<CityPackageRow>(CITY_PACKAGES),
})

const changePackage = (id: number, body: object, version?: string) =>
  write(path`${PACKAGES}/${id}`, { method: 'PUT', body, version })

export const createPackage = (form: PackageForm) =>
  create<{ id: number }>(PACKAGES, { body: packageBody(form) })

export const updatePackage = (id: number, before: PackageForm, form: PackageForm) =>
  changePackage(id, changesOf(packageBody(before), packageBody(form)), form.version)

export const toggleStatus = ({ id, status }: PackageRow) =>
  changePackage(id, { status: status === 'on' ? 'off' : 'on' })

const changeInCity = (id: number, body: object) =>
  write(path`${CITY_PACKAGES}/${id}`, { method: 'PUT', body })

export const saveCityPackagePrice = (id: number, price: number | null) =>
  changeInCity(id, { price })

export const toggleCityPackage = ({ id, city_enabled }: CityPackageRow) =>
  changeInCity(id, { enabled: city_enabled === false })
