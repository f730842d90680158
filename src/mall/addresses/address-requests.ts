import { queryOptions } from '@tanstack/react-query'
import type { Versioned } from '@/core/api/api'
import { create, path, readList, write } from '@/core/api/request'
import { safeArray } from '@/core/format/safe'
import { storedJson } from '@/core/storage/stored-json'
import type { AddressDraft } from './address-rules'
import type { MallAddress, MallRegionNode } from './mall-address'

const ADDRESSES = '/api/v1/mall/addresses'

/** The address that was chosen on the addresses' own page, on its way back to the checkout. */
const mallAddressPickResult: { addressId: number | null } = { addressId: null }

export function handBackAddress(id: number) {
  mallAddressPickResult.addressId = id
}

/** Gives the chosen address to the checkout, once. */
export function takePickedAddress() {
  const { addressId } = mallAddressPickResult
  mallAddressPickResult.addressId = null
  return addressId
}

export const mallAddresses = queryOptions({
  queryKey: ['mall', 'addresses'],
  queryFn: () => readList<MallAddress>(ADDRESSES),
})

/** What the user has answered when the text names another region than the chosen one. */
type Answered = { isRegionSure?: true }

/** Saves an address; one without an id is new. */
export const saveMallAddress = (
  { version, ...body }: Versioned<AddressDraft & Answered>,
  id?: number,
) =>
  id === undefined
    ? create<{ id?: number }>(ADDRESSES, { body })
    : write<{ id?: number }>(path`${ADDRESSES}/${id}`, { method: 'PUT', body, version })

export const deleteMallAddress = (id: number) =>
  write(path`${ADDRESSES}/${id}`, { method: 'DELETE' })

const REGIONS_KEY = 'REGION_TREE_CACHE_V1'

/** Gives the backend's tree, else the last that came, else an empty one. */
async function loadRegionTree() {
  const tree = await readList<MallRegionNode>('/api/v1/mall/regions').catch(() => [])
  if (tree.length === 0) return safeArray<MallRegionNode>(await storedJson.get(REGIONS_KEY))
  void storedJson.set(REGIONS_KEY, tree)
  return tree
}

export const regionTree = queryOptions({
  queryKey: ['mall', 'regions'],
  queryFn: async () => {
    const tree = await loadRegionTree()
    if (tree.length === 0) throw new Error('There are no regions')
    return tree
  },
  staleTime: 'static',
})
