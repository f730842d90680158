import type { FormErrors } from '@/core/form/use-form'
import type { StatusEntry } from '@/core/status/status'
import type { HousekeepingProvider, HousekeepingWorker } from './provider-types'

export function applicationStatus(status: string): StatusEntry {
  if (status === 'approved') return { text: '已通过', tone: 'success' }
  if (status === 'rejected') return { text: '已驳回', tone: 'danger' }
  return { text: '待审核', tone: 'warning' }
}

export const isActive = ({ status }: HousekeepingProvider) => status === 'active'

const isPhone = (text: string) => /^\d{6,20}$/.test(text.trim())

export const NEW_PROVIDER = { companyName: '', contactName: '', contactPhone: '', licenseImage: '' }

export type ProviderForm = typeof NEW_PROVIDER

export const providerErrors = (form: ProviderForm): FormErrors<ProviderForm> => ({
  companyName: form.companyName.trim() ? undefined : '请填写公司名称',
  contactName: form.contactName.trim() ? undefined : '请填写联系人',
  contactPhone: isPhone(form.contactPhone) ? undefined : '联系电话需为 6-20 位数字',
})

export const formOfWorker = (worker: Partial<HousekeepingWorker>) => ({
  name: worker.name ?? '',
  phone: worker.phone ?? '',
  providerId: worker.provider_id ?? 0,
  serviceBlocks: worker.service_blocks ?? [],
  certs: worker.certs ?? [],
  acceptOrders: worker.accept_orders ?? true,
})

export type WorkerForm = ReturnType<typeof formOfWorker>

export const workerErrors = ({ name, phone }: WorkerForm): FormErrors<WorkerForm> => ({
  name: name.trim() ? undefined : '请填写阿姨姓名',
  phone: !phone || isPhone(phone) ? undefined : '手机号需为 6-20 位数字',
})

export const workerBody = (form: WorkerForm) => ({
  ...form,
  name: form.name.trim(),
  phone: form.phone.trim(),
})

/** How many of the certificates that her blocks ask for she holds. */
export function completionOf(worker: Partial<HousekeepingWorker>) {
  const percent = Math.max(0, Math.min(100, Number(worker.certPercent ?? 100) || 0))
  const required = worker.certRequired ?? []
  const names = required.join('、') || '可服务区块无需证书'
  return {
    percent,
    tone: percent === 100 ? 'success' : percent >= 50 ? 'warning' : 'danger',
    detail: `${worker.certDone?.length ?? 0}/${required.length} 项（${names}）`,
  } as const
}
