import { Refusal } from '../core/answer'
import type { Area } from '../core/platform'
import { collection, type Row } from '../core/store'

const SWITCHES = { newOrderVoice: true, systemPush: true, announcementPush: true }

/** What somebody has switched, under the account's id. */
type Switched = Row & Partial<typeof SWITCHES>

const switched = collection<Switched>('caregiver_notification_settings')

export const notificationSettings: Area = {
  name: 'caregiver-notification-settings',
  routes(api) {
    for (const role of ['caregiver', 'family'] as const) {
      const path = `/api/v1/${role}/notification-settings`

      api.get(path, role, ({ db, caller }) => {
        const { id: _, ...own } = db(switched).get(caller.id) ?? { id: 0 }
        return { ...SWITCHES, ...own }
      })

      api.put(path, role, ({ db, caller, body }) => {
        const changes = Object.fromEntries(
          Object.keys(SWITCHES).flatMap((name) => (name in body ? [[name, body[name]]] : [])),
        )
        if (Object.values(changes).some((value) => typeof value !== 'boolean')) {
          throw new Refusal(400, 'BAD_FIELD', '参数格式不正确')
        }
        db(switched).put({ ...db(switched).get(caller.id), ...changes, id: caller.id })
        return { ok: true }
      })
    }
  },
}
