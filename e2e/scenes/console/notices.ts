import type { Page } from 'playwright-core'
import { type Levers, PEOPLE, type Scene, tap } from '../../screens/scene'

const inDialog = (page: Page, name: string) =>
  page.getByRole('dialog').last().getByRole('button', { name }).first().click()

function vary(levers: Levers) {
  const change = (id: number, changes: object) =>
    levers.changeRecord({ name: 'announcements', id, changes })
  change(1, { city_id: 1, enabled: false, startAt: '2026-10-01', endAt: '2026-10-07 18:00' })
  change(3, { role: 'all', linkType: 'url', linkValue: 'https://example.com/notice/2026' })
}

/** Gives the user agreement a second version, and shows both. */
async function rewrite(page: Page) {
  await tap('编辑')(page)
  await page.getByPlaceholder('请输入协议全文…').fill('一、服务内容\n平台提供居家照护服务。')
  await page.getByPlaceholder('版本说明（变更核心内容）').fill('精简条款')
  await tap('保存草稿', '历史版本')(page)
}

async function compare(page: Page) {
  await rewrite(page)
  for (const name of ['旧版', '旧版', '新版', '开始对比']) await inDialog(page, name)
}

/** The sample family signs its two agreements before the records are opened. */
function signed(): Pick<Scene, 'stage' | 'steps'> {
  let token = ''
  return {
    stage(levers) {
      token = levers.signIn({ role: 'family', phone: PEOPLE.family.usual }).token
    },
    async steps(page) {
      for (const id of [1, 2]) {
        await page.request.post(new URL('/api/v1/agreements/sign', page.url()).href, {
          headers: { authorization: `Bearer ${token}` },
          data: { agreementId: id, versionId: id },
        })
      }
      await tap('签署记录')(page)
    },
  }
}

const ANNOUNCEMENTS = { path: '/admin/announcements', stage: vary }
const AGREEMENTS = { path: '/admin/agreements' }

export const scenes: Scene[] = [
  ANNOUNCEMENTS,
  { ...ANNOUNCEMENTS, note: 'edit', steps: tap('编辑') },
  { ...ANNOUNCEMENTS, path: '/branch/announcements', reads: false, dark: false },
  AGREEMENTS,
  { ...AGREEMENTS, note: 'new', steps: tap('新增协议') },
  { ...AGREEMENTS, note: 'editor', steps: tap('编辑') },
  { ...AGREEMENTS, note: 'versions', steps: rewrite },
  { ...AGREEMENTS, note: 'compare', dark: true, steps: compare },
  { ...AGREEMENTS, note: 'unsigned', steps: tap('签署记录') },
  { ...AGREEMENTS, note: 'signatures', ...signed() },
]
