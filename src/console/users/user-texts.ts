import { fmtDateTime, momentOf } from '@/core/format/format'

export const UNNAMED = '未命名用户'

export const timeText = (time?: string | null, missing = '-') =>
  Number.isNaN(momentOf(time ?? '')) ? missing : fmtDateTime(time)

export const joined = (...parts: (string | null | undefined)[]) => parts.filter(Boolean).join(' · ')
