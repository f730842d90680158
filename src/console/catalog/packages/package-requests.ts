import { queryOptions } from '@tanstack/react-query'
import { path, readList, write } from '@/core/api/request'
import type { packageBody } from './package-form'
import type { CityPackageRow, PackageRow } from './package-types'

export const cityPackages = queryOptions({
  queryKey: ['console', 'catalog', 'city-packages'],
  queryFn: () => readList<CityPackageRow>('/api/v1/admin/city-packages'),
})

const changePackage = (id: number, body: object) =>
  write(path`/api/v1/admin/catalog/packages/${id}`, { method: 'PUT', body })

export const savePackage = (id: number | undefined, body: ReturnType<typeof packageBody>) =>
  id === undefined ? write('/api/v1/admin/catalog/packages', { body }) : changePackage(id, body)

export const toggleStatus = ({ id, status }: PackageRow) =>
  changePackage(id, { status: status === 'on' ? 'off' : 'on' })

const changeInCity = (id: number, body: object) =>
  write(path`/api/v1/admin/city-packages/${id}`, { method: 'PUT', body })

export const saveCityPackagePrice = (id: number, price: number | null) =>
  changeInCity(id, { price })

export const toggleCityPackage = ({ id, city_enabled }: CityPackageRow) =>
  changeInCity(id, { enabled: city_enabled === false })
