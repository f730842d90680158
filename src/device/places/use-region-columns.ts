import { useEffect, useEffectEvent, useState } from 'react'
import { useNewest } from '@/core/use-newest'
import { type DivisionNode, fetchDivisionPath, fetchDivisions } from './region-requests'

export type RegionLevel = 1 | 2 | 3

/**
 * What is listed below a division. A failed load leaves the former list standing: then `parent` is
 * not the division chosen last, and becomes it again when something of the list is chosen.
 */
type Below = { parent: string; nodes: DivisionNode[] }

type Columns = {
  provinces: DivisionNode[]
  cities: Below
  districts: Below
  /** Codes, empty while nothing is chosen. */
  province: string
  city: string
  district: string
}

const NONE: Below = { parent: '', nodes: [] }
const CLOSED: Columns = {
  provinces: [],
  cities: NONE,
  districts: NONE,
  province: '',
  city: '',
  district: '',
}

const below = async (parent: string): Promise<Below> => ({
  parent,
  nodes: await fetchDivisions(parent),
})

type Show = (changes: Partial<Columns>) => void

/** The columns from province to district, as deep as `maxLevel`. */
export function useRegionColumns(value: string | undefined, maxLevel: RegionLevel) {
  const [columns, setColumns] = useState(CLOSED)
  const [isOpening, setOpening] = useState(true)
  const { begin } = useNewest()

  /** Runs the steps of one choice, until one fails or another choice begins. */
  const run = async (steps: (show: Show) => Promise<void>) => {
    const isNewest = begin()
    const show: Show = (changes) => {
      if (!isNewest()) throw new Error('Another choice has begun')
      setColumns((old) => ({ ...old, ...changes }))
    }
    await steps(show).catch(() => {})
    return isNewest()
  }

  const showDistricts = async (city: string, show: Show) => {
    if (city && maxLevel === 3) show({ districts: await below(city) })
  }

  /** Below a municipality its one city is taken at once. */
  const showCities = async ({ code, municipality }: DivisionNode, show: Show) => {
    if (maxLevel === 1) return
    const cities = await below(code)
    if (!municipality) return show({ cities })
    const city = cities.nodes[0]?.code ?? ''
    show({ cities: NONE, city })
    await showDistricts(city, show)
  }

  const open = useEffectEvent(async () => {
    const isNewest = await run(async (show) => {
      const provinces = await fetchDivisions('root')
      show({ provinces })
      if (!value) return

      const path = await fetchDivisionPath(value)
      const codeAt = (level: RegionLevel) => path.find((node) => node.level === level)?.code ?? ''
      const province = provinces.find(({ code }) => code === codeAt(1))
      if (!province) return
      show({ province: province.code })
      await showCities(province, show)
      if (!province.municipality) {
        show({ city: codeAt(2) })
        if (codeAt(3)) await showDistricts(codeAt(2), show)
      }
      show({ district: codeAt(3) })
    })
    if (isNewest) setOpening(false)
  })
  useEffect(() => void open(), [])

  return {
    ...columns,
    isOpening,
    /** The code at the deepest level, empty until the choice is complete. */
    chosen: [columns.province, columns.city, columns.district][maxLevel - 1] ?? '',
    chooseProvince: (province: DivisionNode) =>
      run(async (show) => {
        show({ province: province.code, city: '', district: '', districts: NONE })
        await showCities(province, show)
      }),
    chooseCity: ({ code }: DivisionNode) =>
      run(async (show) => {
        show({ province: columns.cities.parent, city: code, district: '' })
        await showDistricts(code, show)
      }),
    chooseDistrict: ({ code }: DivisionNode) =>
      run(async (show) => show({ city: columns.districts.parent, district: code })),
  }
}
