import { readConfigs } from '../console/configs'
import { switchField } from '../core/body'
import { switchesKey } from '../core/config-keys'
import type { Area } from '../core/platform'
import { collection, type Row } from '../core/store'

const SWITCHES = ['newOrderVoice', 'systemPush', 'announcementPush'] as const

/** What holds for whoever has not chosen. */
const POLICY = {
  notification_policy: switchesKey({ systemPushDefault: true, announcementPushDefault: true }),
}

/** What somebody has switched, under the account's id. */
type Switched = Row & Partial<Record<(typeof SWITCHES)[number], boolean>>

const switched = collection<Switched>('caregiver_notification_settings')

export const notificationSettings: Area = {
  name: 'caregiver-notification-settings',
  configKeys: POLICY,
  routes(api) {
    for (const role of ['caregiver', 'family'] as const) {
      const path = `/api/v1/${role}/notification-settings`

      api.get(path, role, ({ db, caller }) => {
        const own = db(switched).get(caller.id)
        const policy = readConfigs(db, POLICY).notification_policy
        return {
          newOrderVoice: own?.newOrderVoice ?? true,
          systemPush: own?.systemPush ?? policy.systemPushDefault,
          announcementPush: own?.announcementPush ?? policy.announcementPushDefault,
        }
      })

      api.put(path, role, ({ db, caller, body }) => {
        const changes = Object.fromEntries(
          SWITCHES.filter((name) => name in body).map((name) => [
            name,
            switchField(body[name], '参数格式不正确'),
          ]),
        )
        db(switched).put({ ...db(switched).get(caller.id), ...changes, id: caller.id })
        return { ok: true }
      })
    }
  },
}
