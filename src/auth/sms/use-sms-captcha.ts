import { useState } from 'react'
import { useAction } from '@/core/query/use-action'
import { newPictureChallenge, type PictureChallenge } from './sms-requests'

/** The picture code on display, and what is typed for it. */
export function useSmsCaptcha() {
  const [challenge, setChallenge] = useState<PictureChallenge>()
  const [captcha, setCaptcha] = useState('')
  const renew = useAction(newPictureChallenge, {
    reload: false,
    // What is on display stays, and offers another try.
    failed() {},
    onDone(fresh) {
      setChallenge(fresh)
      setCaptcha('')
    },
  })

  return { ...challenge, captcha, setCaptcha, loading: renew.isBusy, refresh: renew.run }
}
