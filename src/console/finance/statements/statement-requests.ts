import { queryOptions } from '@tanstack/react-query'
import type { Paging } from '@/console/kit'
import { read, readListed } from '@/core/api/request'
import type {
  FinanceOverview,
  FinanceSummary,
  MedicalCarePayables,
  StatementList,
} from './statement-types'

const FINANCE = '/api/v1/admin/finance'

type Range = { from: string; to: string }

const queryOf = ({ from, to }: Range) => ({ start: from, end: to })

export const statementList = ({ page, pageSize, ...range }: Range & Paging) =>
  queryOptions({
    queryKey: ['console', 'finance', 'statements', { page, pageSize, ...range }],
    queryFn: () =>
      readListed<StatementList>(`${FINANCE}/statements`, {
        query: { page, pageSize, ...queryOf(range) },
      }),
  })

export const statementsExport = (range: Range) => ({
  path: `${FINANCE}/statements/export`,
  query: queryOf(range),
  name: '结算单.xlsx',
})

/** Whose figures to read. At headquarters the finance city says so, not the header's scope. */
type Scope = { isHq: boolean; cityId: number | null }

/** The three answers are shown together or not at all. */
export const financeSummary = ({ isHq, cityId }: Scope) =>
  queryOptions({
    queryKey: ['console', 'finance', 'summary', { isHq, cityId }],
    async queryFn() {
      const options = { query: { cityId }, skipRegionParam: isHq }
      const [money, orders, medical] = await Promise.all([
        read<Partial<FinanceSummary>>(`${FINANCE}/summary`, options),
        read<Partial<FinanceOverview>>(`${FINANCE}/overview`, options),
        read<Partial<MedicalCarePayables>>('/api/v1/admin/medical-care/finance', options),
      ])
      return { money, orders, medical }
    },
  })

export const summaryExport = ({ isHq, cityId }: Scope) => ({
  path: `${FINANCE}/summary/export`,
  query: { cityId },
  name: '晴禾乐居_财务汇总.xlsx',
  skipRegionParam: isHq,
})
