import { defaultFormats, Jimp } from 'jimp'
import { createBackend } from '../backend'
import { clientOf } from '../client'
import type { Login } from '../core/levers'

const BRAND = '/api/v1/admin/config/brand'
const HQ = { username: 'hq' }

const pngFormat = defaultFormats.map((make) => make()).find(({ mime }) => mime === 'image/png')!

const picture = (type: 'image/png' | 'image/jpeg') =>
  new Jimp({ width: 40, height: 30, color: 0x2e7d5fff }).getBuffer(type)

function open() {
  const backend = createBackend()
  const get = (path: string) => backend.fetch(new Request(new URL(path, 'http://localhost')))
  async function saveIcon(bytes: Buffer, uploader: Login = HQ) {
    const body = new FormData()
    body.append('file', new File([new Uint8Array(bytes)], 'icon.png', { type: 'image/png' }))
    const headers = { authorization: `Bearer ${backend.levers.signIn(uploader).token}` }
    const upload = new Request('http://localhost/api/v1/upload', { method: 'POST', headers, body })
    const { key } = await (await backend.fetch(upload)).json()
    return clientOf(backend, HQ)('PUT', BRAND, { body: { app_name: '晴禾', icon_key: key } })
  }
  return { backend, get, saveIcon }
}

test.each(['image/png', 'image/jpeg'] as const)(
  'an icon in %s becomes public, rounded and square',
  async (type) => {
    const { backend, get, saveIcon } = open()
    expect((await get('/api/v1/meta/brand/icons/favicon')).headers.get('location')).toBe(
      '/favicon.ico',
    )
    expect((await saveIcon(await picture(type))).body).toMatchObject({ ok: true })
    expect((await clientOf(backend, HQ)('POST', `${BRAND}/regen-icons`)).body).toEqual({ ok: true })

    const { icon_url } = await (await get('/api/v1/meta/brand')).json()
    expect(icon_url).not.toContain('until=')
    expect((await get(icon_url)).status).toBe(200)
    async function opacity(name: string) {
      const bytes = await (await get(`/api/v1/meta/brand/icons/${name}`)).arrayBuffer()
      const icon = Jimp.fromBitmap(await pngFormat.decode(Buffer.from(bytes)))
      return [0, icon.width / 2].map((x) => icon.getPixelColor(x, 0) % 256)
    }
    expect(await opacity('favicon')).toEqual([0, 255])
    expect(await opacity('touch')).toEqual([255, 255])
  },
)

test.each([
  [{}, undefined],
  [{ siteUrl: ' https://qinghe.example ', rateUrl: '', feedbackUrl: 'tel:12345' }, undefined],
  [{ siteUrl: 'www.qinghe.example' }, '官网首页地址需以 https:// 开头'],
  [{ feedbackUrl: 'https://' }, '投诉入口链接需以 https:// 开头'],
  [
    { supervisePhone: '400-OOO-1234' },
    '「400-OOO-1234」不是可拨打的电话号码，请只填一个号码，不带分机',
  ],
])('of the company’s facts %j are refused with %s', async (info, message) => {
  const value = { supervisePhone: '400-000-0000', ...info }
  const save = clientOf(createBackend(), HQ)('PUT', '/api/v1/admin/configs', {
    body: { key: 'platform_info', value },
  })
  expect((await save).body.message).toBe(message)
})

test("neither a family's picture nor what only claims to be one becomes the icon", async () => {
  const { get, saveIcon } = open()
  const png = await picture('image/png')
  const family = { role: 'family', phone: '13800000001' } as const
  expect((await saveIcon(png, family)).body.code).toBe('NOT_PUBLIC')
  expect((await saveIcon(Buffer.from('<svg onload="x"/>'))).body.code).toBe('BAD_ICON')
  expect((await saveIcon(png.subarray(0, 40))).body.code).toBe('BAD_ICON')
  expect(await (await get('/api/v1/meta/brand')).json()).toEqual({ app_name: '', icon_url: '' })
})
