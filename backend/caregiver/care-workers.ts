import { type Account, accounts } from '../core/auth'
import type { Area } from '../core/platform'
import { collection, type Db, type Row } from '../core/store'
import { distanceMeters, type Point } from '../location/geography'

/** What families see of a caregiver, and where that one sets out from. */
interface CareWorker extends Row, Point {
  accountId: number
  rating: number
  title: string
  tags: string[]
  certs: string[]
}

const careWorkers = collection<CareWorker>('care_workers')

export const careWorkersArea: Area = {
  name: 'care-workers',
  routes() {},
  seed(db) {
    const account = db(accounts).find({ role: 'caregiver', phone: '13800000101' })
    if (!account) return
    db(careWorkers).insert({
      accountId: account.id,
      rating: 4.9,
      title: '高级养老护理员',
      tags: ['助浴', '失能照护', '会做川菜'],
      certs: ['养老护理员证', '健康证'],
      lat: 30.6456,
      lng: 104.0907,
    })
  },
}

/** A caregiver as families get to see one. */
export function caregiverCard(db: Db, { id, phone = '', profile }: Account) {
  const worker = db(careWorkers).find({ accountId: id })
  return {
    name: profile.realName || profile.nickname || '护理员',
    rating: worker?.rating,
    title: worker?.title,
    tags: worker?.tags,
    certs: worker?.certs,
    phone: phone.replace(/^(\d{3})\d{4}/, '$1****'),
  }
}

const REACH_METERS = 20_000

/** Who may take an order there, the nearest first, with the distance in metres. */
export const caregiversNear = (db: Db, point: Point) =>
  db(careWorkers)
    .list()
    .filter(({ accountId }) => db(accounts).get(accountId)?.profile.status === 'approved')
    .map(({ accountId, ...from }) => ({ accountId, distance: distanceMeters(from, point) }))
    .filter(({ distance }) => distance <= REACH_METERS)
    .sort((a, b) => a.distance - b.distance)
