import { ApiError, apiErrorText } from '@/core/api/api'

/**
 * The words for a failed export. Only a refusal of the export itself means that there is `nothing`
 * to export.
 */
export const exportFailure = (nothing: string) => (error: unknown) => {
  const isRefused =
    error instanceof ApiError && error.status < 500 && ![401, 403].includes(error.status)
  return { title: '导出失败', text: isRefused ? nothing : apiErrorText(error) }
}
