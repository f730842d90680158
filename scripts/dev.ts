import { spawn } from 'node:child_process'
import { createServer } from 'node:http'
import { EXPO, QUIET_EXPO } from './build'
import { main, Stop } from './command'
import { assertFree, listen, openBackend } from './serving'
import { serveBackend } from './web-server'

// Other ports than those of `npm start`, which may run beside it.
const PORTS: Record<string, number> = { family: 8090, caregiver: 8091 }
const BACKEND_PORT = 8099

main(async () => {
  const flavor = process.argv[3] ?? 'family'
  const port = PORTS[flavor]
  if (!port) throw new Stop('npm run dev takes "family", which is the default, or "caregiver".')
  await assertFree(port, '::')

  // The second of two apps that are worked on at once joins the first one's backend.
  const isFirst = await assertFree(BACKEND_PORT, '127.0.0.1').then(
    () => true,
    () => false,
  )
  if (isFirst) {
    const server = createServer(serveBackend(openBackend(BACKEND_PORT)))
    await listen(server, BACKEND_PORT, '127.0.0.1')
  }

  console.log(`\n  The ${flavor} app with fast reload: http://localhost:${port}\n`)
  const metro = spawn(process.execPath, [EXPO, 'start', '--port', String(port)], {
    stdio: 'inherit',
    env: {
      ...process.env,
      ...QUIET_EXPO,
      EXPO_PUBLIC_APP_FLAVOR: flavor,
      DEV_BACKEND_PORT: String(BACKEND_PORT),
    },
  })
  metro.on('exit', (code) => process.exit(code ?? 0))
  process.on('exit', () => metro.kill())
})
