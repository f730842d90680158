import { useState } from 'react'
import { Chips, FailureNotice, Inline, Line } from '@/console/kit'
import { catalogCities } from '@/console/shell'
import { useScreenQuery } from '@/core/query/use-screen-query'
import type { QcFilters } from './quality-requests'

const NO_FILTERS: QcFilters = {
  type: '',
  alertStatus: '',
  complaintStatus: '',
  cityId: '',
  orderNo: '',
}

export type KeptFilters = ReturnType<typeof useKeptFilters>

/** The filters outlast a change of tab; a list's page does not. */
export function useKeptFilters(start: Partial<QcFilters>) {
  const [filters, setFilters] = useState({ ...NO_FILTERS, ...start })
  return {
    filters,
    /** The properties of one filter of a list that began with `filters`. */
    of: (list: { setFilters: (changes: Partial<QcFilters>) => void }, name: keyof QcFilters) => ({
      value: filters[name],
      onChange(value: string) {
        setFilters((old) => ({ ...old, [name]: value }))
        list.setFilters({ [name]: value })
      },
    }),
  }
}

/** Tells that a `CityFilter` could not read its cities, unless the list has failed as well. */
export function CitiesFailure({ list }: { list: { query: { error: unknown } } }) {
  const cities = useScreenQuery(catalogCities)
  return <FailureNotice query={cities} unless={list.query} title="城市列表加载失败" />
}

// The chip's key until the cities are read.
const NO_CITY = '-'

/** Offers the first of the opened cities, and names it while it is set. */
export function CityFilter(filter: { value: string; onChange: (cityId: string) => void }) {
  const cities = useScreenQuery(catalogCities).data
  const chosen = cities?.find(({ id }) => String(id) === filter.value)
  const key = filter.value || String(cities?.[0]?.id ?? NO_CITY)
  return (
    <Inline>
      <Chips
        label="城市"
        choices={[{ key, label: '按城市', disabled: key === NO_CITY }]}
        toggles
        {...filter}
      />
      {chosen ? <Line tone="muted">{chosen.name}</Line> : null}
    </Inline>
  )
}
