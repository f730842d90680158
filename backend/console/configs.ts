import { Refusal } from '../core/answer'
import { entryIn } from '../core/body'
import type { ConfigKeys } from '../core/config-keys'
import { ADMINS, ANY_STAFF, HQ } from '../core/guard'
import type { Area } from '../core/platform'
import { readSetting, saveSetting } from '../core/settings'
import type { Db } from '../core/store'

/** The values of an area's keys: what was saved, else the default. */
export const readConfigs = <Keys extends ConfigKeys>(db: Db, keys: Keys) =>
  Object.fromEntries(
    Object.entries(keys).map(([key, declared]) => [key, readSetting(db, key) ?? declared.default]),
  ) as { [Key in keyof Keys]: Keys[Key]['default'] }

/** Saves the values of all these keys, or refuses. */
export function saveConfigs(db: Db, keys: ConfigKeys, values: Record<string, unknown>) {
  for (const [key, { shape }] of Object.entries(keys)) {
    const fault =
      'faultOf' in shape
        ? shape.faultOf(values[key])
        : !shape.fits(values[key]) && `取值需为${shape.text}`
    if (fault) throw new Refusal(400, 'BAD_VALUE', fault)
    saveSetting(db, key, values[key])
  }
}

/** The keys that the areas declare. They lie among the settings that the apps obey. */
export const configs: Area = {
  name: 'configs',
  routes(api, _blobs, { configKeys }) {
    api.get('/api/v1/admin/configs', ANY_STAFF, (call) => ({
      configs: Object.fromEntries(
        Object.entries(readConfigs(call.db, configKeys)).map(([key, value]) => {
          const { shown } = configKeys[key]!
          return [key, shown ? shown(call) : value]
        }),
      ),
      hqOnly: Object.keys(configKeys),
    }))

    api.put('/api/v1/admin/configs', { ...HQ, action: '修改配置' }, ({ db, body, may, logAs }) => {
      const key = String(body.key)
      const declared = entryIn(configKeys, key)
      if (!declared) throw new Refusal(400, 'UNKNOWN_KEY', '没有这项配置')
      if (!may(declared.writers ?? ADMINS)) {
        throw new Refusal(403, 'FORBIDDEN', '仅总部超级管理员可修改此配置')
      }
      saveConfigs(db, { [key]: declared }, { [key]: body.value })
      logAs(`${key} 改为 ${JSON.stringify(body.value).slice(0, 100)}`)
      return { ok: true }
    })
  },
}
