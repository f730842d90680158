import { queryOptions } from '@tanstack/react-query'
import type { Listed, Paging } from '@/console/kit'
import { path, read, readListed } from '@/core/api/request'
import type { EmployeeDetail, EmployeeSettlement } from './employee-types'

const PATH = '/api/v1/admin/finance/employee-settlements'

export type Range = { from: string; to: string }

export type EmployeeRow = EmployeeSettlement & { id: number }

const queryOf = ({ from, to }: Range) => ({ startAt: from, endAt: to })

export const employeeList = ({ page, pageSize, ...range }: Range & Paging) =>
  queryOptions({
    queryKey: ['console', 'finance', 'employees', { page, pageSize, ...range }],
    async queryFn() {
      const query = { page, pageSize, ...queryOf(range) }
      const answer = await readListed<Listed<EmployeeSettlement>>(PATH, { query })
      return { ...answer, list: answer.list?.map((one) => ({ ...one, id: one.caregiver_id })) }
    },
  })

export const employeeDetail = (id: number, range: Range) =>
  queryOptions({
    queryKey: ['console', 'finance', 'employee', id, queryOf(range)],
    queryFn: () => read<EmployeeDetail>(path`${PATH}/${id}`, { query: queryOf(range) }),
  })

/** The export of all caregivers' sums, or of one caregiver's lines. */
export const employeeExport = (range: Range, caregiverId?: number) => ({
  path: `${PATH}/export`,
  query: { ...queryOf(range), caregiverId },
  name: caregiverId ? '员工结算明细.xlsx' : '员工结算清单.xlsx',
})
