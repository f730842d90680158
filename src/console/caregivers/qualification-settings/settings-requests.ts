import { queryOptions } from '@tanstack/react-query'
import { configStore, type Paging } from '@/console/kit'
import type { Versioned } from '@/core/api/api'
import { path, read, readList, write } from '@/core/api/request'
import { safeArray } from '@/core/format/safe'
import { queryClient } from '@/core/query/query-client'
import type { SmsLogEntry, SmsTemplateSet } from './settings-types'

const CERT_TYPES = '/api/v1/admin/cert-types'

const KEY = ['console', 'qualification-settings']

export const certTypes = queryOptions({
  ...configStore,
  select: ({ configs }) => safeArray(configs.cert_types as string[] | undefined),
})

/** Changes the list of certificate types. The backend answers with the whole list. */
async function changeCertTypes(
  address: string,
  options: { method: 'POST' | 'DELETE'; body?: object },
) {
  const cert_types = await readList<string>(address, options)
  queryClient.setQueryData(
    configStore.queryKey,
    (store) => store && { ...store, configs: { ...store.configs, cert_types } },
  )
}

export const addCertType = (name: string) =>
  changeCertTypes(CERT_TYPES, { method: 'POST', body: { name } })

export const deleteCertType = (name: string) =>
  changeCertTypes(path`${CERT_TYPES}/${name}`, { method: 'DELETE' })

// Nothing is kept of an earlier visit: saved before the new read has come, it would overwrite.
export const expiryWindow = queryOptions({
  queryKey: [...KEY, 'expiry-window'],
  queryFn: () => read<{ days?: number | null }>('/api/v1/admin/config/cert-expiry-days'),
  gcTime: 0,
})

export const saveExpiryWindow = (days: number) =>
  write('/api/v1/admin/config/cert-expiry-days', { method: 'PUT', body: { days } })

export const smsTemplates = queryOptions({
  queryKey: [...KEY, 'sms-templates'],
  queryFn: () => read<Versioned<Partial<SmsTemplateSet>>>('/api/v1/admin/config/sms-templates'),
  gcTime: 0,
})

export const saveSmsTemplates = ({ version, ...body }: Versioned<SmsTemplateSet>) =>
  write('/api/v1/admin/config/sms-templates', { method: 'PUT', body, version })

export const smsLog = ({
  page,
  pageSize,
  phone,
  status,
}: Paging & { phone: string; status: string }) =>
  queryOptions({
    queryKey: [...KEY, 'sms-log', page, phone, status],
    async queryFn() {
      const { items, total } = await read<{ items?: SmsLogEntry[]; total?: number }>(
        '/api/v1/admin/config/sms-logs',
        { query: { page, pageSize, phone, status } },
      )
      return { list: safeArray(items), total: Number(total) || 0 }
    },
  })
