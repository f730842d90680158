// The door to every npm script: `node scripts/run.mjs start` runs scripts/start.ts.
// It is plain JavaScript that needs no package, for it also runs in a fresh clone.
import { spawnSync } from 'node:child_process'
import { readFileSync } from 'node:fs'
import { fileURLToPath } from 'node:url'

process.chdir(fileURLToPath(new URL('..', import.meta.url)))

const readJson = (path) => JSON.parse(readFileSync(path, 'utf8'))

function stop(message) {
  console.error(message)
  process.exit(1)
}

function checkNode() {
  const needed = readJson('package.json').engines.node.replace(/[^\d.]/g, '')
  const [major, minor] = process.versions.node.split('.').map(Number)
  const [neededMajor, neededMinor = 0] = needed.split('.').map(Number)
  if (major < neededMajor || (major === neededMajor && minor < neededMinor)) {
    stop(`Node ${needed} or newer is needed: this is Node ${process.versions.node}.`)
  }
}

/** Whether node_modules holds what the lock file names, however it was installed. */
function isInstalled() {
  let installed
  try {
    installed = readJson('node_modules/.package-lock.json').packages
  } catch {
    return false
  }
  return Object.entries(readJson('package-lock.json').packages).every(([path, wanted]) => {
    if (path === '') return true
    const found = installed[path]
    return found ? found.version === wanted.version : wanted.optional === true
  })
}

/** Applies our patches again: a change that brings another one needs the package anew. */
function isPatched() {
  const patch = ['node_modules/patch-package/index.js', '--error-on-fail']
  return spawnSync(process.execPath, patch).status === 0
}

function install() {
  const started = Date.now()
  console.log('Installing packages …')
  const npm = process.env.npm_execpath
  const args = ['ci', '--include=dev', '--no-audit', '--no-fund', '--loglevel=error']
  const { status } = npm?.endsWith('.js')
    ? spawnSync(process.execPath, [npm, ...args], { stdio: 'inherit' })
    : spawnSync('npm', args, { stdio: 'inherit', shell: process.platform === 'win32' })
  if (status !== 0) stop('The packages could not be installed: npm says why above.')
  console.log(`Installed packages in ${Math.round((Date.now() - started) / 1000)} s`)
}

checkNode()
if (!isInstalled() || !isPatched()) install()

// From here on Node runs TypeScript as well.
const script = process.argv[2]
await import('tsx')
await import(`./${script}.ts`)
