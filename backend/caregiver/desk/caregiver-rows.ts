import type { AdminCaregiverRecord } from '@/console/caregivers/caregiver-record'
import { REVIEWERS } from '@/console/shell/rights'
import { type Account, accounts, NOBODY } from '../../core/accounts'
import { ownOr404 } from '../../core/answer'
import { localDate, localTime } from '../../core/clock'
import type { Granted } from '../../core/guard'
import { maskedIdCardNo } from '../../core/masks'
import { orgs, ownerIn } from '../../core/orgs'
import { pick } from '../../core/pick'
import type { Db } from '../../core/store'
import { versionOf } from '../../core/versions'
import { isPresent } from '../../device/presence'
import { fileAddress } from '../../files/stored-files'
import { seesOwned } from '../../finance/sums'
import { areasOf, cityNameOf, openedAt, shortName } from '../../location/cities'
import { cityOf } from '../../location/geography'
import { orderComplaints } from '../../orders/complaints'
import { serviceOrders } from '../../orders/order-record'
import { banOf } from '../bars'
import { scoreOf } from '../behavior-score'
import { balanceOf } from '../money/books'
import { certificates, expiryOf } from '../qualify/certificates'
import { enterprises } from '../qualify/onboarding'
import { recordOf } from '../record'
import { cityIdOf } from '../standing'
import { takenAt } from './order-figures'

type Asked = Granted & { db: Db; now: number; request: Request }

/** Whose caregiver she is: whoever runs her city or, once she has left, ran it on that day. */
export const keeperOf = (db: Db, { id, deletedAt }: Readonly<Account>) =>
  ownerIn(db, cityIdOf(db, id), deletedAt === undefined ? undefined : localDate(deletedAt))

/** The caregiver that a console names. One of another city is as good as none: 404. */
export const ownCaregiver = ({ db, cities }: Pick<Asked, 'db' | 'cities'>, id: unknown) =>
  ownOr404(
    db(accounts).get(Number(id)),
    (account) => account.role === 'caregiver' && seesOwned(db, cities, keeperOf(db, account)),
  )

export const caregiverNameOf = ({ profile, deletedAt }: Account) =>
  profile.realName || profile.nickname || (deletedAt ? NOBODY : '')

/**
 * Who a caregiver is in the books of her pay and taxes, which name her also after her account is deleted.
 * Everywhere else she is nobody then.
 */
export const payeeOf = (account: Account) =>
  account.payee ?? { name: caregiverNameOf(account), phone: account.phone }

/** Where she works. Of a city that the platform has not opened, only the name is known. */
export function workplaceOf(db: Db, id: number) {
  const { regionCode = '', areaId } = recordOf(db, id)
  const city = openedAt(db, regionCode)
  const cityId = cityIdOf(db, id)
  return {
    city_name: cityNameOf(db, cityId) ?? shortName(cityOf(regionCode)?.name ?? ''),
    area_name: city && areasOf(city).find((area) => area.id === areaId)?.name,
    org_name: city?.orgName ?? db(orgs).get(cityId ?? 0)?.name,
  }
}

/** Whether an applicant has yet to choose the area in which she will work: her city has opened since. */
export function awaitsArea(db: Db, { id, profile }: Account) {
  const { regionCode = '', areaId } = recordOf(db, id)
  return profile.status === 'pending_open' && !areaId && openedAt(db, regionCode) !== undefined
}

/** What the verdict on an onboarding rests on. Each certificate gets one of its own. */
export function judgedPapers(db: Db, account: Account) {
  const { idCardNo, idCard, ...record } = recordOf(db, account.id)
  return {
    name: caregiverNameOf(account),
    idCardNo,
    ...(idCard && pick(idCard, ['frontKey', 'backKey'])),
    ...pick(record, ['facePhotoKey', 'faceVideoKey', 'enterpriseId', 'workerTypes']),
  }
}

export function caregiverRow(asked: Asked, account: Account): AdminCaregiverRecord {
  const { db, now } = asked
  const { id, phone, profile } = account
  const record = recordOf(db, id)
  const certs = db(certificates).list({ accountId: id })
  const enterprise = db(enterprises).get(record.enterpriseId ?? 0)
  const appliedAt = record.appliedAt ?? account.createdAt
  const ban = banOf(db, id, now)
  const hers = { caregiver_id: id }
  const month = localDate(now).slice(0, 7)
  const materials = [
    record.idCard?.frontKey,
    record.idCard?.backKey,
    record.facePhotoKey,
    ...certs.map(({ photoKey }) => photoKey),
  ]
  return {
    id,
    name: caregiverNameOf(account),
    phone,
    phone_full: phone,
    status: profile.status ?? 'none',
    awaits_area: awaitsArea(db, account) || undefined,
    version: versionOf(judgedPapers(db, account)),
    ...workplaceOf(db, id),
    enterprise_name: enterprise?.name,
    enterprise_license_no: enterprise?.license_no,
    enterprise_legal_person: enterprise?.legal_person,
    ...scoreOf(db, id),
    qualification_types: record.workerTypes ?? [],
    cert_count: certs.length,
    material_thumbs: asked.may(REVIEWERS)
      ? materials.flatMap((key) => (key ? { url: fileAddress(asked, key) } : []))
      : undefined,
    created_at: appliedAt === undefined ? undefined : localTime(appliedAt),
    reject_reason: record.rejectReason,
    id_verified: profile.idVerified ?? false,
    face_check_status: record.faceStatus ?? 'none',
    banned_until: ban ? localTime(ban.until) : null,
    ban_reason: ban?.reason,
    is_online: isPresent(db, id, now),
    is_deleted: account.deletedAt !== undefined,
    balance: balanceOf(db, id).balance / 100,
    service_count: db(serviceOrders).count(hers),
    month_orders: db(serviceOrders).count(hers, (order) => takenAt(order).startsWith(month)),
    complaint_count: db(orderComplaints).count(hers),
  }
}

/** What the single record has beyond a row. */
export function papersOf(asked: Asked, id: number) {
  const { db, now } = asked
  const { idCardNo, idCard, facePhotoKey, faceVideoKey } = recordOf(db, id)
  const address = (key?: string) => key && fileAddress(asked, key)
  return {
    id_card_masked: idCardNo && maskedIdCardNo(idCardNo),
    can_view_full_id_card: idCardNo !== undefined && asked.may(REVIEWERS),
    id_card_front_url: address(idCard?.frontKey),
    id_card_back_url: address(idCard?.backKey),
    face_photo_url: address(facePhotoKey),
    liveness_video_url: address(faceVideoKey),
    certs: db(certificates)
      .list({ accountId: id })
      .map((cert) => ({
        id: cert.id,
        cert_type: cert.certType,
        cert_name: cert.details?.certName,
        name: cert.details?.name,
        cert_no: cert.certNo,
        issuer: cert.details?.issuer,
        valid_from: cert.details?.validFrom,
        valid_until: cert.validUntil,
        ...expiryOf(cert, now),
        manual_review_required: cert.manualReviewRequired,
        photo_url: address(cert.photoKey),
        status: cert.status,
      })),
  } satisfies Partial<AdminCaregiverRecord>
}
