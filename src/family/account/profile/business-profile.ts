import { dedupRegionParts } from '@/core/format/address'
import { safeRender } from '@/core/format/format'
import { entryIn } from '@/core/format/safe'
import {
  BABIES,
  BABY_STAGES,
  type BusinessProfile,
  type BusinessType,
  HOUSE_TYPES,
  TIMES_OF_DAY,
} from '@/domain/catalog/business-profile'

const ELEVATOR = { yes: '有电梯', no: '无电梯' }

const labelOf = (labels: Record<string, string>, key: string, otherwise = key) =>
  entryIn(labels, key) ?? otherwise

const first = (count: number, text: string) => [...text].slice(0, count).join('')

export function renderBizSummary(type: BusinessType, { payload }: BusinessProfile): string {
  const said = (key: string) => safeRender(payload?.[key])
  if (type === 'repair_move') return first(40, said('description'))
  const parts =
    type === 'housekeeping'
      ? [
          labelOf(HOUSE_TYPES, said('houseType')),
          said('area') && said('area') !== '0' && `${said('area')}㎡`,
          said('floorCount') && `${said('floorCount')} 层`,
          labelOf(ELEVATOR, said('hasElevator'), ''),
          said('hasPet') === 'yes' && '有宠物',
          said('timePreference') && `偏好${labelOf(TIMES_OF_DAY, said('timePreference'))}`,
        ]
      : [
          said('momName') && `宝妈 ${said('momName')}`,
          labelOf(BABY_STAGES, said('babyStage')),
          said('babyDate'),
          labelOf(BABIES, said('babyGender'), ''),
        ]
  return parts.filter(Boolean).join(' · ')
}

export const bizAddress = ({ province, city, district, detail }: BusinessProfile) =>
  detail
    ? `${dedupRegionParts(province, city, district).join('')} ${first(18, detail)}`
    : '未关联地址'
