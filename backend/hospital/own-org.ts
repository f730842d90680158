import { Refusal } from '../core/answer'
import { orgs } from '../core/orgs'
import type { Institutions } from '../core/scope'
import type { Db } from '../core/store'

/** The hospital to which what the caller creates belongs. Who sees all of them has none. */
export function ownHospital({ db, institutions }: { db: Db; institutions: Institutions }) {
  const hospital = db(orgs).get(institutions.only ?? 0)
  if (hospital) return hospital
  throw new Refusal(409, 'NO_INSTITUTION', '当前账号未绑定医疗机构，请使用医院账号操作')
}
