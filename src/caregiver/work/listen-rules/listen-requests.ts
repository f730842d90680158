import { queryOptions } from '@tanstack/react-query'
import { read, readList, write } from '@/core/api/request'
import { safeArray } from '@/core/format/safe'
import { formOf, type ListenForm, type ListenRules, rulesOf } from './listen-rules'

const PATH = '/api/v1/caregiver/listen-rules'

export const listenForm = () =>
  queryOptions({
    queryKey: ['listen-rules'],
    queryFn: async () => formOf(await read<Partial<ListenRules>>(PATH)),
    // No rules from an earlier visit fill the form: saving them would undo newer ones.
    gcTime: 0,
  })

export const saveListenRules = (form: ListenForm) =>
  write(PATH, { method: 'PUT', body: rulesOf(form) })

type District = { areas?: { id: number | string; name: string }[] }

/** The service areas of a city as choices, district by district. */
export const areaOptions = (cityId?: number | null) =>
  queryOptions({
    queryKey: ['city-areas', cityId],
    async queryFn() {
      if (cityId == null) return []
      const districts = await readList<District>('/api/v1/location/areas', {
        query: { cityId },
        at: 'districts',
      })
      return districts
        .flatMap(({ areas }) => safeArray(areas))
        .map(({ id, name }) => ({ key: Number(id), label: name }))
    },
  })
