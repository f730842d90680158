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

/** The three answers are shown together or not at all. */
export const financeSummary = queryOptions({
  queryKey: ['console', 'finance', 'summary'],
  async queryFn() {
    const [money, orders, medical] = await Promise.all([
      read<Partial<FinanceSummary>>(`${FINANCE}/summary`),
      read<Partial<FinanceOverview>>(`${FINANCE}/overview`),
      read<Partial<MedicalCarePayables>>('/api/v1/admin/medical-care/finance'),
    ])
    return { money, orders, medical }
  },
})

export const SUMMARY_EXPORT = {
  path: `${FINANCE}/summary/export`,
  name: '晴禾乐居_财务汇总.xlsx',
}
