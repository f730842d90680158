import { Answer } from '../../core/answer'
import type { Area } from '../../core/platform'
import type { Db } from '../../core/store'
import { checkCharacter } from '../../identity/id-number'
import { areasOf, sampleCities } from '../../location/cities'
import { type Point, surroundingsOf } from '../../location/geography'
import { changeRecord } from '../record'
import { certificates } from './certificates'

/** What stands for each photo of the sample caregivers' papers. */
export const SPECIMEN = '/api/v1/sample-paper.svg'

export const samplePapers: Area = {
  name: 'sample-papers',
  routes(api) {
    const picture =
      '<svg xmlns="http://www.w3.org/2000/svg" viewBox="0 0 316 200">' +
      '<path fill="#e3eef2" d="M0 0h316v200H0z"/><g fill="#a9c1cb"><circle cx="246" cy="74" r="26"/>' +
      '<path d="M202 150a44 44 0 0 1 88 0zM26 44h110v12H26zM26 76h140v12H26zM26 108h90v12H26z"/></g></svg>'
    api.get(SPECIMEN, 'public', () => new Answer(200, picture, { 'content-type': 'image/svg+xml' }))
  },
}

/** The record of a sample caregiver who lives there, and whose papers are all approved. */
export function fileSamplePapers(db: Db, accountId: number, home: Point, certs: string[]) {
  const place = surroundingsOf(home)
  const regionCode = place?.district.code
  const areas = sampleCities.flatMap(areasOf).filter(({ district }) => district === regionCode)
  const area = areas.find(({ township }) => township === place?.township) ?? areas[0]
  const digits = `${regionCode}19740312${String(accountId * 2).padStart(3, '0')}`
  changeRecord(db, accountId, {
    idCardNo: digits + checkCharacter(digits),
    idCard: { frontKey: SPECIMEN, backKey: SPECIMEN, status: 'approved' },
    faceStatus: 'passed',
    workerTypes: certs.includes('护士执业证') ? ['护理员', '护士'] : ['护理员'],
    appliedAt: Date.parse('2025-03-10T09:20:00+08:00'),
    regionCode,
    areaId: area?.id,
    enterpriseId: area?.city.isFranchise ? 1 : undefined,
  })
  return certs.map((certType, at) =>
    db(certificates).insert({
      accountId,
      certType,
      photoKey: SPECIMEN,
      status: 'approved',
      certNo: `SC2023${accountId * 1000 + at}`,
      validUntil: '2035-12-31',
      createdAt: '2025-03-10T09:20:00+08:00',
      reviewedBy: '严正',
      reviewedAt: '2025-03-10T14:05:00+08:00',
    }),
  )
}
