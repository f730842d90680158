import type { Role } from '@/core/logins/saved-logins'
import { textField } from '../core/body'
import type { Area } from '../core/platform'
import { collection, type Row } from '../core/store'

interface PushDevice extends Row {
  deviceId: string
  role: Role
  accountId: number
  token: string
  platform: string
}

const pushDevices = collection<PushDevice>('push_devices')

export const push: Area = {
  name: 'push',
  routes(api) {
    api.post('/api/v1/push/register', ['family', 'caregiver'], ({ db, caller, body }) => {
      const { id: accountId, role } = caller
      const deviceId = textField(body, 'device_id')
      // A device holds one login of each role: the new one gets what the former got.
      const former = db(pushDevices).find({ deviceId, role })
      if (former) db(pushDevices).remove(former.id)
      const token = textField(body, 'token')
      const platform = textField(body, 'platform')
      db(pushDevices).insert({ deviceId, role, accountId, token, platform })
      return { ok: true }
    })

    api.post('/api/v1/push/unregister', 'signed-in', ({ db, caller, body }) => {
      const deviceId = textField(body, 'device_id')
      const device = db(pushDevices).find({ deviceId, accountId: caller.id })
      if (device) db(pushDevices).remove(device.id)
      return { ok: true }
    })
  },
}
