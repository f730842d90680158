import { certify, tellCaregivers } from '../caregiver/qualify/onboarding'
import { accounts } from '../core/accounts'
import { Refusal } from '../core/answer'
import { localDate } from '../core/clock'
import { HQ_ORG, type Org, orgs } from '../core/orgs'
import { pick } from '../core/pick'
import { type Region, regions } from '../core/regions'
import type { Db } from '../core/store'
import { placeAddressesAnew } from '../family/addresses'
import { areasOf, type OpenedCity, openedCities, shortName } from '../location/cities'
import { cityOf, districtsOf, pathOf, places } from '../location/geography'

/** A company as it has filed for a city, or as headquarters has written it down. */
interface Company {
  companyName: string
  licenseNo: string
  legalPersonName: string
}

interface Opening {
  /** The city's code. Those of a municipality's "市辖区" and "县" mean the municipality. */
  divisionCode: string
  /** The instance's name. Without one it has the city's. */
  name?: string
  /** The franchisee that runs it. Without one it is the platform's own branch. */
  company?: Company
  isFranchise?: boolean
  /** A node of this city under which the instance stands. Without one it is the city's own. */
  orgRootId?: number
  allowLocalEdit?: boolean
  now?: number
}

/**
 * Opens a city: its organisation, unless it has one from before, and an operating instance. From
 * then on the apps serve it. It sells nothing until items are authorised for it.
 */
export function openCity(db: Db, opening: Opening): { org: Org; region: Region } {
  const { org, ...place } = placeInstance(db, opening.divisionCode)
  const root = opening.orgRootId ? db(orgs).get(opening.orgRootId) : org
  if (root?.cityId !== org.id || !['city', 'district', 'area'].includes(root.level)) {
    throw new Refusal(400, 'BAD_ORG_ROOT', '所选组织根节点不属于该城市')
  }
  const instance = {
    ...place,
    name: opening.name || shortName(org.name),
    operator: branchName(org),
    isFranchise: opening.isFranchise ?? false,
    orgRootId: root.id,
    isEnabled: true,
    createdAt: opening.now,
    allowLocalEdit: opening.allowLocalEdit ?? true,
    ...(opening.company && runBy(db, opening.company)),
  }
  return { org, region: saveInstance(db, instance, opening.now) }
}

/**
 * Hands the city of headquarters' own branch to a company, with the branch's staff and settings. The
 * company gets an instance of its own: what has come about until now stays headquarters'.
 */
export function handToCompany(db: Db, { id, ...branch }: Region, company: Company, now: number) {
  db(regions).update(id, { isEnabled: false, archivedAt: now })
  const region = saveInstance(db, { ...branch, ...runBy(db, company), createdAt: now }, now)
  for (const account of db(accounts).list({ regionId: id })) {
    db(accounts).update(account.id, { regionId: region.id })
  }
  return region
}

/** Who runs an instance that is a company's. Its caregivers can name that company from now on. */
function runBy(db: Db, { companyName, licenseNo, legalPersonName }: Company) {
  const company = { name: companyName, license_no: licenseNo, legal_person: legalPersonName }
  return { operator: companyName, isFranchise: true, enterpriseId: certify(db, company).id }
}

export const branchName = (city: Org) => `${shortName(city.name)}分公司`

/**
 * Puts an instance into a division: founds the city's organisation if it has none, and tells where
 * the instance then lies.
 */
export function placeInstance(db: Db, divisionCode: string) {
  const [province] = pathOf(divisionCode)
  const city = cityOf(divisionCode)
  if (!province || !city) throw new Refusal(400, 'BAD_REGION', '请选择省份与城市')
  const { code, name } = city
  const org = db(orgs).find({ level: 'city', code }) ?? foundCity(db, { code })
  return { org, cityId: org.id, province: province.name, city: name }
}

type Founding = Pick<OpenedCity, 'code'> & Partial<OpenedCity>

/**
 * Founds a city's organisation, with its districts and their areas: unless said, all that have known
 * places, and where none has any, all.
 */
export function foundCity(db: Db, { id, code, districts }: Founding): Org {
  const nameOf = (division: string) => pathOf(division).at(-1)?.name ?? ''
  const known = places.filter(({ district }) => cityOf(district)?.code === code)
  const node = { name: nameOf(code), code }
  const cityId = db(orgs).insert({ ...node, id, level: 'city', parentId: HQ_ORG.id }).id

  const served = known.length > 0 ? known.map(({ district }) => district) : districtsOf(code)
  for (const district of districts ?? new Set(served)) {
    const within = { cityId, code: district }
    const name = nameOf(district)
    const parentId = db(orgs).insert({ ...within, name, level: 'district', parentId: cityId }).id
    for (const area of areasOf({ ...node, id: cityId, orgName: '', districts: [district] })) {
      const centre = known.find(
        (place) => place.district === district && place.township === area.township,
      )
      db(orgs).insert({
        ...within,
        name: area.name,
        level: 'area',
        parentId,
        areaId: area.id,
        position: centre && pick(centre, ['lat', 'lng']),
      })
    }
  }
  return db(orgs).update(cityId, { cityId })
}

/** Saves an instance, as every write of one does. One operates in a city, and the apps' cities follow at once. */
export function saveInstance(
  db: Db,
  instance: Omit<Region, 'id'> & { id?: number },
  now?: number,
): Region {
  const { id, cityId, isEnabled } = instance
  const rival = isEnabled && db(regions).find({ cityId, isEnabled }, (one) => one.id !== id)
  if (rival) {
    const text = `该城市已存在运营部（${rival.name}），一个城市只能有一个运营部；如需更换请先撤销授权`
    throw new Refusal(409, 'CITY_TAKEN', text)
  }
  const before = db(regions).get(id ?? 0)
  const saved = before
    ? db(regions).put({ ...instance, id: before.id })
    : db(regions).insert(instance)
  if (before && before.cityId !== cityId) {
    const operators = db(orgs)
      .get(before.cityId)!
      .operators?.filter((one) => one.id !== id)
    db(orgs).update(before.cityId, { operators })
    followInstance(db, before.cityId, now)
  }
  followInstance(db, cityId, now)
  return saved
}

/** Opens or stops a city as its instance does, and tells its caregivers. */
function followInstance(db: Db, cityId: number, now?: number) {
  const org = db(orgs).get(cityId)!
  const { name, code = '', operators = [] } = org
  const operating = db(regions).find({ cityId, isEnabled: true })
  const wasOpen = db(openedCities).get(cityId) !== undefined
  if (operating) {
    const { isFranchise = org.isFranchise } = operating
    const since = now === undefined ? '' : localDate(now)
    const isLast = operators.at(-1)?.id === operating.id
    db(orgs).update(cityId, {
      isFranchise,
      operators: isLast ? operators : [...operators, { id: operating.id, since }],
    })
    db(openedCities).put({
      id: cityId,
      code,
      name: shortName(name),
      orgName: operating.operator,
      isFranchise,
      districts: db(orgs)
        .list({ cityId, level: 'district' })
        .flatMap((district) => district.code ?? []),
    })
  } else if (wasOpen) {
    db(openedCities).remove(cityId)
  }
  if (wasOpen !== !!operating && now !== undefined) {
    tellCaregivers(db, code, operating ? 'opened' : 'stopped', now)
  }
  placeAddressesAnew(db, code)
}
