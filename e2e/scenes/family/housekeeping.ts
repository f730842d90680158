import type { Page } from 'playwright-core'
import { sampleItems } from '../../../backend/catalog/sample-items'
import { type Scene, tap } from '../../screens/scene'

const idOf = (name: string) => sampleItems.findIndex((item) => item.name === name) + 1

const CLEANING = idOf('日常保洁（2小时）')
const BOOKING = `/family/hk-booking?itemId=${CLEANING}&profileId=1`

const search = (term: string) => (page: Page) => page.getByLabel('搜索家政服务').fill(term)

async function chooseAll(page: Page) {
  await page.getByRole('radio', { name: /^周/ }).first().click()
  await page.getByRole('radio', { name: '09:00 - 12:00' }).click()
  await page.getByRole('radio', { name: /^公交/ }).click()
  await page.getByRole('checkbox').click()
}

export const scenes: Scene[] = [
  { path: '/family/housekeeping' },
  { path: '/family/housekeeping', note: 'search', steps: search('保洁') },
  { path: '/family/housekeeping', note: 'no hit', steps: search('钢琴') },
  { path: '/family/housekeeping', note: 'inquiry', steps: tap('免费咨询') },
  { path: '/family/hk-block?key=cleaning&name=家庭保洁' },
  { path: '/family/hk-block?key=housemaid&name=保姆月嫂', note: 'agency' },
  { path: '/family/hk-block?key=none', note: 'none' },
  { path: `/family/hk-item?itemId=${CLEANING}` },
  { path: `/family/hk-item?itemId=${idOf('住家保姆介绍')}`, note: 'agency' },
  { path: '/family/hk-item', note: 'gone' },
  { path: `/family/hk-profile?type=housekeeping&itemId=${CLEANING}`, empty: true },
  { path: '/family/hk-profile?type=housekeeping&profileId=1', note: 'saved', reads: true },
  { path: '/family/hk-profile?type=maternity', note: 'maternity' },
  { path: '/family/hk-profile?type=repair_move', note: 'repair' },
  { path: BOOKING, empty: true },
  { path: BOOKING, note: 'addresses', steps: tap('服务地址：') },
  { path: BOOKING, note: 'chosen', steps: chooseAll },
]
