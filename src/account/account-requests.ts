import { queryOptions } from '@tanstack/react-query'
import { path, read, readList, write } from '@/core/api/request'
import { type AddressRecord, joinAddress } from '@/core/format/address'
import type { AppRole } from '@/core/logins/saved-logins'

export type PushSettings = { systemPush?: boolean; announcementPush?: boolean }

export const pushSettings = (role: AppRole) =>
  queryOptions({
    queryKey: ['push-settings', role],
    queryFn: () => read<PushSettings>(path`/api/v1/${role}/notification-settings`),
  })

export const savePushSettings = (role: AppRole, body: PushSettings) =>
  write(path`/api/v1/${role}/notification-settings`, { method: 'PUT', body })

type DeliveryAddress = AddressRecord & { contact_name?: string; is_default?: boolean }

/** Where the mall delivers to, in one line. */
export const deliveryLine = queryOptions({
  queryKey: ['delivery-line'],
  async queryFn() {
    const all = await readList<DeliveryAddress>('/api/v1/mall/addresses')
    const usual = all.find(({ is_default }) => is_default) ?? all[0]
    return usual ? [usual.contact_name, joinAddress(usual)].filter(Boolean).join(' · ') : '未设置'
  },
})

export const changePassword = (
  role: AppRole,
  body: Record<'oldPassword' | 'newPassword', string>,
) => write<{ ok?: boolean }>(path`/api/v1/${role}/change-password`, { body })

export const deactivateAccount = (role: AppRole) =>
  write(path`/api/v1/${role}/account/deactivate`, { body: { confirm: '确认注销' } })
