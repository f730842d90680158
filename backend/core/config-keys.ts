import type { Fields } from './body'
import type { Granted, Rights } from './guard'
import type { Scene } from './levers'
import type { Db } from './store'

/** A setting that the consoles read and write by its key. Secrets are none. */
interface ConfigKey<Value = unknown> {
  /** What its page calls it: a refusal says which of several it is about. */
  title?: string
  default: Value
  /** What a value must be, and how a refusal says so; or what says why a value will not do. */
  shape:
    | { fits(value: unknown): boolean; text: string }
    | { faultOf(value: unknown): string | undefined }
  /** Who may write the key; when nobody is named, the administrators, and not from inside a city. */
  writers?: Rights
  /** Makes the change of a value, with what else follows from it. */
  around?(scene: Scene, change: () => void): void
  /** What a caller reads of it, where not all staff may read all. */
  shown?(call: Granted & { db: Db }): unknown
}

export type ConfigKeys = Record<string, ConfigKey>

export const SWITCH = { fits: (value: unknown) => typeof value === 'boolean', text: '开或关' }

export const numberUpTo = (most: number) => ({
  fits: (value: unknown) => typeof value === 'number' && value > 0 && value <= most,
  text: `大于 0 且不超过 ${most} 的数字`,
})

export const numberFrom = (least: number, most: number) => ({
  fits: (value: unknown) => typeof value === 'number' && value >= least && value <= most,
  text: `${least}~${most} 的数字`,
})

export const wholeUpTo = (most: number) => ({
  fits: (value: unknown) => Number.isInteger(value) && numberUpTo(most).fits(value),
  text: `1~${most} 的整数`,
})

/** A key whose value is several switches, all of them sent each time. */
export const switchesKey = <Name extends string>(defaults: Record<Name, boolean>) => ({
  default: defaults,
  shape: {
    fits: (value: unknown) =>
      Object.keys(value ?? {}).length === Object.keys(defaults).length &&
      Object.keys(defaults).every((name) => SWITCH.fits((value as Fields)[name])),
    text: `${Object.keys(defaults).join('、')} 的开或关`,
  },
})
