import { read } from './request'

/**
 * Gives a new address of a stored file whose old one has expired. Nothing when there is no other.
 */
export async function signAnew(address: string) {
  // Files that never left the device have no address to renew, and would travel in the request.
  if (/^(data|blob|file|content|ph):/.test(address)) return null
  const answer = await read<{ url?: string }>('/api/v1/admin/files/refresh', {
    query: { key: address },
    noRetry: true,
  }).catch(() => null)
  return answer?.url && answer.url !== address ? answer.url : null
}

/**
 * Signs an address anew before it is used. An old one may have expired since the order was read, or
 * do so while it plays. Waiting for the failure would not do: browsers allow a tap only one
 * attempt.
 */
export const freshAddress = async (url: string) =>
  (url.includes('?') && (await signAnew(url))) || url
