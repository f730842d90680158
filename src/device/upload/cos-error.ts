type CosErrorCode = 'STS_EXPIRED' | 'PERMISSION_DENIED' | 'TOO_LARGE' | 'NETWORK' | 'CANCELED'

/** A failed upload. Its message is written for the user. */
export class CosError extends Error {
  readonly code: CosErrorCode

  constructor(code: CosErrorCode, message: string) {
    super(message)
    this.name = 'CosError'
    this.code = code
  }
}

export const CANCELED_TEXT = '已取消上传'

export function describeCosError(error: unknown): string {
  if (!(error instanceof Error)) return String(error)
  const code = error instanceof CosError ? error.code : undefined
  if (code === 'PERMISSION_DENIED') return `存储权限不足：${error.message}`
  if (code === 'STS_EXPIRED') return `签名已过期，正在重试：${error.message}`
  return code === 'CANCELED' ? CANCELED_TEXT : error.message
}
