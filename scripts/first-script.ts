import { readFileSync, statSync } from 'node:fs'
import { join } from 'node:path'
import { MODULE_LIST, type Site, webRoot } from './build'

/** What the scripts of a family's first visit have to stay below, in KB as they are sent. */
export const FIRST_SCRIPT_LIMIT = 365

/**
 * The scripts among all that a visit has asked for, also those fetched ahead for the next screen.
 */
const scriptsOf = (asked: string[]) => asked.filter((path) => path.endsWith('.js'))

export const scriptKilobytes = (asked: string[], site: Site = 'family') =>
  scriptsOf(asked)
    .map((path) => statSync(join(webRoot(site), `${path}.br`)))
    .reduce((sum, { size }) => sum + size / 1000, 0)

/** The app's own files that have travelled in these scripts. */
export function modulesIn(asked: string[]) {
  const list: Record<string, string[]> = JSON.parse(
    readFileSync(join(webRoot('family'), MODULE_LIST), 'utf8'),
  )
  return scriptsOf(asked).flatMap((path) => {
    const modules = list[path]
    if (!modules) throw new Error(`The build does not say what ${path} holds.`)
    return modules
  })
}
