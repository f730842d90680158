import { readdirSync, readFileSync } from 'node:fs'
import { join } from 'node:path'
import { ROUTES, sameScreenAs } from '../src/core/router/route-table'

const folder = join(import.meta.dirname, '../src/app')
const files = readdirSync(folder, { recursive: true, encoding: 'utf8' })
  .filter((file) => /\.tsx?$/.test(file) && file !== '+native-intent.ts')
  .map((file) => file.replaceAll('\\', '/'))
const lines = new Map(
  files.map((file) => [file.replace(/\.tsx?$/, ''), readFileSync(join(folder, file), 'utf8')]),
)

const BINDINGS = [
  /^export \{ \w+ as default \} from '@\/[^']+'\n$/,
  /^import \{ (\w+Screen) \} from '@\/[^']+'\n\nexport default \1\(('\w+', )?'\w+'\)\n$/,
]

const problems = [
  ...ROUTES.filter((route) => !lines.has(route)).map((route) => `${route}: the file is missing`),
  ...ROUTES.filter((route, at) => ROUTES.indexOf(route) < at).map(
    (route) => `${route}: listed twice`,
  ),
]
for (const [route, text] of lines) {
  const twin = sameScreenAs(route)
  if (!ROUTES.includes(route)) problems.push(`${route}: not in the route table`)
  if (!BINDINGS.some((binding) => binding.test(text)))
    problems.push(`${route}: must do nothing but bind the path to a screen`)
  if (twin && lines.get(twin) !== text) problems.push(`${route}: must show the screen of ${twin}`)
}

for (const problem of problems) console.error(problem)
console.log(`${ROUTES.length} routes`)
process.exitCode = problems.length ? 1 : 0
