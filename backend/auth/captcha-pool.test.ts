import { clientOf } from '../client'
import { createOrderWorld } from '../orders/order-test-world'

const PATH = '/api/v1/admin/config/image'

test('a batch advances with the clock, and the captcha shows its pictures while generation is on', async () => {
  const { backend, wait } = createOrderWorld()
  const hq = clientOf(backend, { username: 'hq' })
  const generate = async (count: unknown) =>
    (await hq('POST', `${PATH}/generate`, { body: { count } })).body
  const pool = async () => (await hq('GET', `${PATH}/assets`)).body
  const background = async () => (await hq('GET', '/api/v1/sms/slider-captcha')).body.background

  for (const count of [0, 21, null]) expect((await generate(count)).error).toMatch(/^生成张数/)
  expect([(await generate(2)).started, (await generate(2)).started]).toEqual([true, false])
  wait(3)
  expect(await pool()).toMatchObject({ total: 1, batch: { running: true } })
  backend.levers.failConnection({ service: 'image', status: 'quota_exhausted' })
  wait(3)
  expect((await pool()).batch).toMatchObject({
    running: false,
    result: { produced: 1, failures: [expect.stringContaining('额度')] },
  })

  const [{ drawing }] = backend.levers.records('captcha_pictures') as never as [{ drawing: string }]
  expect(await background()).toContain(drawing)
  await hq('PUT', PATH, { body: { ...(await hq('GET', PATH)).body, enabled: false } })
  expect(await background()).not.toContain(drawing)
  expect(await generate(1)).toEqual({ started: false, reason: '图像生成未启用' })
  expect((await hq('POST', `${PATH}/test`)).body.status).toBe('disabled')
})
