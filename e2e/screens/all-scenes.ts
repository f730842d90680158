import { readdirSync } from 'node:fs'
import { join } from 'node:path'
import type { App, Scene } from './scene'

/** What a file of e2e/scenes/<app> exports. It is found by lying there. */
interface Area {
  scenes: Scene[]
  /** Paths that only lead on to another one. */
  redirects?: string[]
}

function areasOf(app: App): Area[] {
  const folder = join(__dirname, '../scenes', app)
  return readdirSync(folder)
    .filter((file) => file.endsWith('.ts'))
    .sort()
    .map((file) => require(join(folder, file)))
}

export const scenesOf = (app: App) => areasOf(app).flatMap(({ scenes }) => scenes)

export const redirectsOf = (app: App) => areasOf(app).flatMap(({ redirects = [] }) => redirects)

export const pathOf = ({ path }: Scene) => path.split('?')[0]
