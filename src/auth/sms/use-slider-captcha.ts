import { useEffect, useState } from 'react'
import { api, messageOf } from '@/core/api/api'
import type { PuzzleSize } from './slider-geometry'

type Challenge = { captchaId: string; background: string; puzzle: string } & Partial<PuzzleSize>

/** The slider puzzle on display. */
export function useSliderCaptcha() {
  const [challenge, setChallenge] = useState<Challenge>()
  const [verifiedId, setVerifiedId] = useState<string>()
  const [loading, setLoading] = useState(false)

  async function refresh() {
    setLoading(true)
    setVerifiedId(undefined)
    try {
      const answer = await api<Challenge | null>('/api/v1/sms/slider-captcha')
      if (answer?.background) setChallenge(answer)
    } catch {
      // What is on display stays, and offers another try.
    }
    setLoading(false)
  }

  async function verify(x: number): Promise<{ ok: boolean; error?: string }> {
    if (!challenge) return { ok: false, error: '请先获取滑动验证码' }
    const { captchaId } = challenge
    try {
      const body = { captchaId, x }
      const path = '/api/v1/sms/slider-captcha/verify'
      const ok = (await api<{ ok?: boolean } | null>(path, { method: 'POST', body }))?.ok === true
      if (ok) setVerifiedId(captchaId)
      return { ok }
    } catch (error) {
      return { ok: false, error: messageOf(error, '验证失败') }
    }
  }

  // biome-ignore lint/correctness/useExhaustiveDependencies: once for each opening
  useEffect(() => void refresh(), [])

  const meta: PuzzleSize = {
    puzzleWidth: challenge?.puzzleWidth || 50,
    puzzleHeight: challenge?.puzzleHeight || 50,
    sliderWidth: challenge?.sliderWidth || 300,
  }
  const { captchaId, background, puzzle } = challenge ?? {}
  return { captchaId, background, puzzle, meta, verifiedId, loading, refresh, verify }
}
