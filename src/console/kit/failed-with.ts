import { failureText } from '@/core/api/api'

/** The `failed` of a `useAction` that advises to try later, where the backend gives no reason. */
export const failedWith = (title: string) => (error: unknown) => ({
  title,
  text: failureText(error, '请稍后重试'),
})
