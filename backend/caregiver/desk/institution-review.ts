import type { MedicalCertRecord } from '@/console/caregivers/workbench/workbench-types'
import { REVIEWERS } from '@/console/shell/rights'
import {
  hasRunOut,
  type InstitutionCert,
  institutionCerts,
  REQUIRED_CERTS,
} from '../../catalog/institution-certs'
import { Refusal } from '../../core/answer'
import { orgs } from '../../core/orgs'
import type { Area } from '../../core/platform'
import { ANY } from '../../core/store'
import { fileAddress } from '../../files/stored-files'
import { CERT_KEEPERS, ownCerts } from '../../hospital/certs'
import { cityNameOf } from '../../location/cities'
import { SPECIMEN } from '../qualify/sample-papers'
import { rejectionIn, verdictWords } from './verdicts'

const CERTS = '/api/v1/hospital/medical-certs'

/** The hospitals' path is opened to the cities' reviewers. A hospital's account reaches no city. */
const STAFF = { ...REVIEWERS, everyLogin: true } as const

/** The sample hospital whose last required certificate still waits. */
const WAITING_HOSPITAL = 6

export const institutionReview: Area = {
  name: 'institution-review',
  routes(api) {
    // The reviewers' list is asked for with a status, the hospital's own without one.
    api.get(CERTS, { ...STAFF, codes: [...STAFF.codes, ...CERT_KEEPERS.codes] }, (call) => {
      const { db, now, cities, query, may } = call
      if (!query.get('status')) return ownCerts(call)
      if (!may(REVIEWERS)) throw new Refusal(403, 'FORBIDDEN', '当前账号无权审核机构资质')
      const status = query.get('status') as InstitutionCert['status'] | 'all'
      const { list } = db(institutionCerts).page({
        where: { status: status === 'all' ? ANY : status, city_id: cities.where },
      })
      return list.map(
        (cert): MedicalCertRecord => ({
          id: cert.id,
          org_name: db(orgs).get(cert.orgId)?.name,
          city_name: cityNameOf(db, cert.city_id),
          cert_type: cert.certType,
          cert_no: cert.certNo,
          valid_until: cert.validUntil ?? null,
          photo_url: fileAddress(call, cert.photoKey),
          status: cert.status,
          expired: hasRunOut(cert, now),
          reject_reason: cert.rejectReason,
        }),
      )
    })

    api.post(`${CERTS}/:id/review`, { ...STAFF, action: '审核机构资质' }, (call) => {
      const { db, now, cities, params, body, logAs } = call
      const cert = cities.ownOr404(db(institutionCerts).get(Number(params.id)))
      const { id, orgId, certType } = cert
      const reject = rejectionIn(body)
      if (cert.status !== 'pending') throw new Refusal(409, 'CERT_DECIDED', '该资质已被审核')
      if (!reject) {
        if (hasRunOut(cert, now)) {
          throw new Refusal(400, 'CERT_EXPIRED', '该资质已过期，不能通过审核')
        }
        const renewed = db(institutionCerts).find({ orgId, certType, status: 'approved' })
        if (renewed) db(institutionCerts).remove(renewed.id)
      }
      const status = reject ? 'rejected' : 'approved'
      db(institutionCerts).update(id, { status, rejectReason: reject })
      logAs(`${db(orgs).get(orgId)?.name ?? '机构'}的${certType}${verdictWords(reject)}`)
      return { ok: true }
    })
  },
  seedsAfter: ['organisation'],
  seed(db) {
    for (const { id: orgId, cityId, code } of db(orgs).list({ level: 'hospital' })) {
      const file = (certType: string, prefix: string, more: Partial<InstitutionCert>) =>
        db(institutionCerts).insert({
          orgId,
          city_id: cityId,
          certType,
          photoKey: SPECIMEN,
          status: 'approved',
          certNo: `${prefix}2024${code}`,
          ...more,
        })
      const [permit, departments, doctor] = REQUIRED_CERTS as [string, string, string]
      const isWaiting = orgId === WAITING_HOSPITAL
      file(permit, 'PDY', {})
      file(departments, 'ZLK', {})
      file(doctor, 'YSZ', isWaiting ? { status: 'pending', validUntil: '2035-12-31' } : {})
      if (!isWaiting) continue
      file('医院等级证明', 'DJZ', { status: 'rejected', rejectReason: '公章不清晰，请重新拍摄' })
    }
  },
}
