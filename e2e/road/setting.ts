import { SAMPLE_DOOR } from '../gestures'

/** Where the road runs, and what its two items come to there, in yuan. */
export interface Setting {
  division: readonly [province: string, city: string, district: string]
  area: string
  /** What stands at the door, as the phone finds it. */
  estate: string
  /** The company that runs the city, if it is a franchise. */
  company?: string
  door: typeof SAMPLE_DOOR
  total: number
  /** The caregiver's share of the total. */
  income: number
  /** The price of the item that is left undone. */
  undone: number
}

export const CHENGDU: Setting = {
  division: ['四川省', '成都市', '锦江区'],
  area: '春熙路片区',
  estate: '锦华苑',
  door: SAMPLE_DOOR,
  total: 63,
  income: 40.95,
  undone: 28,
}
