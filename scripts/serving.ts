import { mkdirSync } from 'node:fs'
import type { AddressInfo, Server } from 'node:net'
import { createServer } from 'node:net'
import { join } from 'node:path'
import { createBackend } from '@backend/backend'
import type { Platform } from '@backend/core/platform'
import { addSampleData } from '@backend/sample-data'
import { CONSOLE_PAGE, webRoot } from './build'
import { Stop } from './command'
import { createWebServer } from './web-server'

/** One origin for each app, for saved logins must not mix. Their ports follow each other. */
const ORIGINS = [
  { name: 'family', root: webRoot('family') },
  { name: 'caregiver', root: webRoot('caregiver') },
  { name: 'consoles', root: webRoot('family'), page: CONSOLE_PAGE },
] as const

type Origin = (typeof ORIGINS)[number]['name']

/** Where the backend behind a port keeps its state. */
export const dataFolder = (port: number) => join('.data', String(port))

/** A backend with sample data whose state outlives the process. */
export function openBackend(port: number) {
  const dataDir = dataFolder(port)
  mkdirSync(dataDir, { recursive: true })
  const backend = createBackend({
    dataDir,
    levers: true,
    onSms: ({ phone, text }) => console.log(`SMS to ${phone}: ${text}`),
  })
  addSampleData(backend.levers)
  return backend
}

/** Serves the built apps, all on one backend; on free ports unless a first one is given. */
export async function serveApps(
  backend: Pick<Platform, 'fetch'>,
  firstPort = 0,
  host = '127.0.0.1',
) {
  const servers: Server[] = []
  const urls = {} as Record<Origin, string>
  for (const [at, { name, ...site }] of ORIGINS.entries()) {
    const server = createWebServer({ backend, ...site })
    await listen(server, firstPort && firstPort + at, host)
    servers.push(server)
    urls[name] = `http://localhost:${(server.address() as AddressInfo).port}`
  }
  return {
    urls,
    close() {
      for (const server of servers) server.close()
    },
  }
}

/** Says that a port is busy before minutes of work are spent. */
export async function assertPortsFree(firstPort: number, host: string) {
  for (const at of ORIGINS.keys()) await assertFree(firstPort + at, host)
}

export async function assertFree(port: number, host: string) {
  const probe = createServer()
  await listen(probe, port, host)
  await new Promise((resolve) => probe.close(resolve))
}

export function listen(server: Server, port: number, host: string) {
  return new Promise<void>((resolve, reject) => {
    server.once('error', (error: NodeJS.ErrnoException) => {
      const isBusy = error.code === 'EADDRINUSE'
      reject(isBusy ? new Stop(`Port ${port} is busy: stop the program that uses it.`) : error)
    })
    server.listen(port, host, resolve)
  })
}
