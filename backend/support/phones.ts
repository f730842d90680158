import type { SupportPhoneList } from '@/support/support-phones'
import type { Area } from '../core/platform'
import { collection, type Db, type Row } from '../core/store'

/** A hotline of a city, or of headquarters without one. */
interface SupportPhone extends Row {
  city_id?: number
  phone: string
  label: string
}

const supportPhones = collection<SupportPhone>('support_phones')

export const phones: Area = {
  name: 'support-phones',
  routes(api) {
    api.get('/api/v1/support/phones', 'public', ({ db, query }): SupportPhoneList => {
      const city = Number(query.get('cityId')) || undefined
      const shown = ({ id, phone, label }: SupportPhone) => ({ id, phone, label })
      return {
        city: city ? db(supportPhones).list({ city_id: city }).map(shown) : [],
        hq: db(supportPhones)
          .list(({ city_id }) => city_id === undefined)
          .map(shown),
      }
    })
  },
  seed(db) {
    db(supportPhones).insert({ phone: '400-000-0000', label: '总部客服热线' })
    db(supportPhones).insert({ city_id: 1, phone: '028-0000-0101', label: '成都客服' })
    db(supportPhones).insert({ city_id: 2, phone: '023-0000-0101', label: '重庆客服' })
  },
}

export const headquartersPhone = (db: Db) => db(supportPhones).find({ city_id: undefined })?.phone
