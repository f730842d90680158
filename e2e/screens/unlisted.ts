import { readFileSync } from 'node:fs'
import { ROUTES } from '../../src/core/router/route-table'
import { pathOf, redirectsOf, scenesOf } from './all-scenes'
import { APPS } from './scene'

/** The routes whose screen no scene shows, under whichever of its paths. */
export function unlistedRoutes() {
  const listed = APPS.flatMap(scenesOf).map((scene) => pathOf(scene)?.replace(/\/\d+$/, '/[id]'))
  const redirects = APPS.flatMap(redirectsOf)
  const built = ROUTES.filter((route) => !/(^|\/)(_layout|\+[\w-]+)$/.test(route))
    .map((route) => ({
      path: `/${route.replace(/^\(\w+\)\//, '').replace(/(^|\/)index$/, '')}`,
      binding: readFileSync(`src/app/${route}.tsx`, 'utf8'),
    }))
    .filter(({ path }) => !redirects.includes(path))
  const shown = built.filter(({ path }) => listed.includes(path)).map(({ binding }) => binding)
  return built.filter(({ binding }) => !shown.includes(binding)).map(({ path }) => path)
}
