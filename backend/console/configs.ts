import { Refusal } from '../core/answer'
import { entryIn } from '../core/body'
import type { ConfigKeys } from '../core/config-keys'
import { ANY_STAFF, type Granted, HQ, NATIONAL_ADMINS } from '../core/guard'
import type { Area } from '../core/platform'
import { readSetting, saveSetting } from '../core/settings'
import type { Db } from '../core/store'
import { refuseOutdated, versionOf } from '../core/versions'

/** The values of an area's keys: what was saved, else the default. */
export const readConfigs = <Keys extends ConfigKeys>(db: Db, keys: Keys) =>
  Object.fromEntries(
    Object.entries(keys).map(([key, declared]) => [key, readSetting(db, key) ?? declared.default]),
  ) as { [Key in keyof Keys]: Keys[Key]['default'] }

/** Saves the values of all these keys, or refuses. */
export function saveConfigs(db: Db, keys: ConfigKeys, values: Record<string, unknown>) {
  for (const [key, { shape, title }] of Object.entries(keys)) {
    const fault =
      'faultOf' in shape
        ? shape.faultOf(values[key])
        : !shape.fits(values[key]) && `取值需为${shape.text}`
    if (fault) throw new Refusal(400, 'BAD_VALUE', title ? `「${title}」${fault}` : fault)
    saveSetting(db, key, values[key])
  }
}

/** The value of a key as the caller may see it. */
const valueFor = (call: Granted & { db: Db }, key: string, declared: ConfigKeys[string]) =>
  declared.shown ? declared.shown(call) : readConfigs(call.db, { [key]: declared })[key]

/** Each key says who of them may write it, and whether that is open from inside a city. */
const WRITERS = { ...HQ, whileInspecting: true } as const

/** The keys that the areas declare. They lie among the settings that the apps obey. */
export const configs: Area = {
  name: 'configs',
  routes(api, _blobs, { configKeys }) {
    api.get('/api/v1/admin/configs', ANY_STAFF, (call) => {
      const values = Object.entries(configKeys).map(([key, declared]) => ({
        key,
        value: valueFor(call, key, declared),
      }))
      return {
        configs: Object.fromEntries(values.map(({ key, value }) => [key, value])),
        versions: Object.fromEntries(values.map(({ key, value }) => [key, versionOf({ value })])),
        hqOnly: Object.keys(configKeys),
      }
    })

    api.put('/api/v1/admin/configs', { ...WRITERS, action: '修改配置' }, (call) => {
      const { db, body, may, logAs } = call
      const key = String(body.key)
      const declared = entryIn(configKeys, key)
      if (!declared) throw new Refusal(400, 'UNKNOWN_KEY', '没有这项配置')
      if (!may(declared.writers ?? NATIONAL_ADMINS)) {
        throw new Refusal(
          403,
          'FORBIDDEN',
          '仅有权限的总部账号可修改此配置；在城市后台或巡检中，请先退出',
        )
      }
      refuseOutdated(call.request, { value: valueFor(call, key, declared) })
      const save = () => saveConfigs(db, { [key]: declared }, { [key]: body.value })
      if (declared.around) declared.around(call, save)
      else save()
      logAs(`${key} 改为 ${JSON.stringify(body.value).slice(0, 100)}`)
      return { ok: true, version: versionOf({ value: valueFor(call, key, declared) }) }
    })
  },
}
