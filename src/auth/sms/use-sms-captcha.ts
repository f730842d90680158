import { useState } from 'react'
import { api } from '@/core/api/api'

type Challenge = { captchaId: string; svg: string }

/** The picture code on display, and what is typed for it. */
export function useSmsCaptcha() {
  const [challenge, setChallenge] = useState<Challenge>()
  const [captcha, setCaptcha] = useState('')
  const [loading, setLoading] = useState(false)

  async function refresh() {
    setLoading(true)
    try {
      const answer = await api<Challenge | null>('/api/v1/sms/captcha')
      if (answer?.svg) {
        setChallenge(answer)
        setCaptcha('')
      }
    } catch {
      // What is on display stays, and offers another try.
    }
    setLoading(false)
  }

  return { ...challenge, captcha, setCaptcha, loading, refresh }
}
