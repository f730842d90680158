import { queryOptions } from '@tanstack/react-query'
import { path, read, readList, readListed, write } from '@/core/api/request'
import { safeArray } from '@/core/format/safe'
import { createFormDataFile } from '@/device/upload/form-data-file'
import { writeLocalFile } from '@/device/upload/local-file'
import type { Change } from './change-rules'
import {
  type AccountFlow,
  type AccountVersion,
  accountOf,
  type Confirmation,
  type ListedAccount,
  type PaymentAccount,
  type Reconciliation,
} from './payment-account'

type Id = PaymentAccount['id']
type Listed = { list?: ListedAccount[]; operatorPhone?: string }

const ACCOUNTS = '/api/v1/admin/payment-accounts'
const addressOf = (id: Id) => path`${ACCOUNTS}/${id}`

export const paymentAccounts = queryOptions({
  queryKey: ['payment-accounts', 'managed'],
  queryFn: async () => {
    const { list, operatorPhone } = await readListed<Listed>(ACCOUNTS)
    return { rows: safeArray(list).map(accountOf), operatorPhone: operatorPhone ?? '' }
  },
})

export const accountEvidence = (id: Id) =>
  queryOptions({
    queryKey: ['payment-account-evidence', id],
    queryFn: () =>
      read<{ confirmations?: Confirmation[]; versions?: AccountVersion[] }>(
        `${addressOf(id)}/confirmations`,
      ),
    gcTime: 0,
  })

export const accountFlows = (id: Id) =>
  queryOptions({
    queryKey: ['payment-account-flows', id],
    queryFn: () => readList<AccountFlow>(`${addressOf(id)}/flows`),
    gcTime: 0,
  })

export const reconcileAccount = (id: Id) =>
  write<Reconciliation>(`${addressOf(id)}/reconcile`, { needs: 'diff' })

export const sendChangeCode = () =>
  write<{ maskPhone?: string; devCode?: string }>(`${ACCOUNTS}/send-code`)

export const setDefaultAccount = (id: Id, smsCode: string) =>
  write(`${addressOf(id)}/set-default`, { body: { smsCode } })

/** What was signed last: pressed again after a lost answer, the change has to be the same one. */
let signed = { document: '', key: '' }

async function keyOfSignature(document: string) {
  if (signed.document !== document) signed = { document, key: await uploadSignature(document) }
  return signed.key
}

async function uploadSignature(document: string) {
  const name = `signature-${Date.now()}.svg`
  const type = 'image/svg+xml'
  const uri = writeLocalFile(name, new TextEncoder().encode(document), type)
  const formData = new FormData()
  formData.append('file', await createFormDataFile(uri, name, type))
  return (await write<{ key: string }>('/api/v1/upload', { formData, needs: 'key' })).key
}

/** Sends a signed change, again if need be: its code and its signature count once. */
export async function sendSignedChange(change: Change, content: object, signature: string) {
  const body = { ...content, signatureKey: await keyOfSignature(signature) }
  if (change.mode === 'create') return write(ACCOUNTS, { body })
  const { id, version } = change.account
  return change.mode === 'edit'
    ? write(addressOf(id), { method: 'PUT', body, version })
    : write(`${addressOf(id)}/${change.mode}`, { body, version })
}
