import type { LoginAnswer } from '@/auth/login-answer'
import { useAction } from '@/core/query/use-action'

export type Finish = (answer: LoginAnswer) => Promise<void>

/** One way in: its request, and then the session. */
export const useLogin = <Texts>(request: (texts: Texts) => Promise<LoginAnswer>, finish: Finish) =>
  useAction(async (texts: Texts) => finish(await request(texts)), {
    reload: false,
    failed: { otherwise: '登录失败' },
  })
