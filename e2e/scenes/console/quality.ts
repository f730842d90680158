import type { Page } from 'playwright-core'
import { type Levers, type Scene, tap } from '../../screens/scene'

const QUALITY = {
  path: '/admin/quality',
  stage: (levers: Levers) => levers.addQualityCases(undefined),
}

const inTab = (name: string, then?: (page: Page) => Promise<unknown>) => async (page: Page) => {
  await page.getByRole('tab', { name, exact: true }).click()
  await then?.(page)
}

const openRow = (hasText: string) => (page: Page) =>
  page.getByRole('row').filter({ hasText }).getByRole('button', { name: '查看' }).first().click()

const showAll = (page: Page) => page.getByRole('radio', { name: '全部', exact: true }).click()

export const scenes: Scene[] = [
  { ...QUALITY, empty: true },
  { ...QUALITY, note: 'alert', steps: openRow('GPS断点') },
  { ...QUALITY, note: 'recordings', steps: inTab('录音') },
  { ...QUALITY, note: 'complaints', steps: inTab('投诉') },
  { ...QUALITY, note: 'overdue', steps: inTab('投诉', openRow('已提交')) },
  { ...QUALITY, note: 'resolve', dark: true, steps: inTab('投诉', openRow('已受理')) },
  { ...QUALITY, note: 'certificates', steps: inTab('资质审核', showAll) },
  { ...QUALITY, note: 'photo', steps: inTab('资质审核', tap('查看证书照片')) },
  { ...QUALITY, note: 'reject', steps: inTab('资质审核', tap('驳回')) },
  { path: QUALITY.path, note: 'rules', reads: true, steps: inTab('规则配置') },
  { path: QUALITY.path, note: 'mapping', dark: true, steps: inTab('规则配置', tap('添加证件')) },
  {
    path: QUALITY.path,
    note: 'medical',
    stage: (levers) => levers.addMedicalOrders(undefined),
    reads: true,
    steps: inTab('医疗护理质控'),
  },
]
