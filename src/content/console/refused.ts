import { failureText } from '@/core/api/api'

/** The `failed` of an action: the backend's words under the title, or `unanswered` without any. */
export const refused =
  (title: string, unanswered = title) =>
  (error: unknown) => ({ title, text: failureText(error, unanswered) })
