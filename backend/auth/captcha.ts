import { randomUUID } from 'node:crypto'
import { Refusal } from '../core/answer'
import { type Fields, textField } from '../core/body'
import { MINUTE } from '../core/clock'
import type { Area } from '../core/platform'
import { type Collection, collection, type Db, type Row } from '../core/store'
import { poolDrawing } from './captcha-pool'
import { drawCode } from './code-picture'
import { drawSliderPuzzle } from './slider-picture'

interface Challenge extends Row {
  captchaId: string
  at: number
}

interface SliderCaptcha extends Challenge {
  /** Where the piece's left edge belongs. */
  gapX: number
  wrongTries: number
  isPassed: boolean
}

interface PictureCaptcha extends Challenge {
  code: string
}

const sliderCaptchas = collection<SliderCaptcha>('slider_captchas')
const pictureCaptchas = collection<PictureCaptcha>('picture_captchas')

const VALID_MS = 5 * MINUTE
const TOLERANCE = 8
const WRONG_TRIES = 5

export const captcha: Area = {
  name: 'captcha',
  routes(api) {
    api.get('/api/v1/sms/slider-captcha', 'public', ({ db, now }) => {
      const { gapX, shown } = drawSliderPuzzle(poolDrawing(db))
      const captchaId = issue(db, sliderCaptchas, now, { gapX, wrongTries: 0, isPassed: false })
      return { captchaId, ...shown }
    })

    api.post('/api/v1/sms/slider-captcha/verify', 'public', ({ db, now, body }) => {
      const challenge = findValid(db, sliderCaptchas, textField(body, 'captchaId'), now)
      if (!challenge) throw new Refusal(400, 'CAPTCHA_EXPIRED', '验证已过期，请刷新')
      const ok = typeof body.x === 'number' && Math.abs(body.x - challenge.gapX) <= TOLERANCE
      if (ok) {
        db(sliderCaptchas).update(challenge.id, { isPassed: true })
        return { ok }
      }
      const wrongTries = challenge.wrongTries + 1
      if (wrongTries < WRONG_TRIES) {
        db(sliderCaptchas).update(challenge.id, { wrongTries })
        return { ok }
      }
      db(sliderCaptchas).remove(challenge.id)
      return new Refusal(400, 'CAPTCHA_TRIES_USED', '尝试次数过多，请刷新').answer
    })

    api.get('/api/v1/sms/captcha', 'public', ({ db, now }) => {
      const { code, svg } = drawCode()
      return { captchaId: issue(db, pictureCaptchas, now, { code }), svg }
    })
  },
}

/**
 * Uses up the captcha that a request for an SMS code carries. The handler returns the refusal's
 * `answer` and does not throw it: a guess uses the captcha up as well.
 */
export function spendCaptcha(db: Db, body: Fields, now: number): Refusal | undefined {
  const captchaId = String(body.captchaId)
  let isRight = false
  if (body.captchaType === 'image') {
    const challenge = findValid(db, pictureCaptchas, captchaId, now)
    isRight = challenge !== undefined && String(body.captcha).trim() === challenge.code
    if (challenge) db(pictureCaptchas).remove(challenge.id)
  } else {
    const challenge = findValid(db, sliderCaptchas, captchaId, now)
    isRight = challenge?.isPassed === true
    if (challenge) db(sliderCaptchas).remove(challenge.id)
  }
  return isRight ? undefined : new Refusal(400, 'SMS_CAPTCHA_INVALID', '验证未通过，请重新验证')
}

function issue<Item extends Challenge>(
  db: Db,
  challenges: Collection<Item>,
  now: number,
  answer: Omit<Item, keyof Challenge>,
) {
  for (const { id } of db(challenges).list(({ at }) => at <= now - VALID_MS)) {
    db(challenges).remove(id)
  }
  const captchaId = randomUUID()
  db(challenges).insert({ ...answer, captchaId, at: now } as never)
  return captchaId
}

const findValid = <Item extends Challenge>(
  db: Db,
  challenges: Collection<Item>,
  captchaId: string,
  now: number,
) => db(challenges).find((one) => one.captchaId === captchaId && now < one.at + VALID_MS)
