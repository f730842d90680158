import { createServer, get, type IncomingMessage, type Server } from 'node:http'
import type { AddressInfo } from 'node:net'
import { EventStream } from '@backend/support/assistant/event-stream'
import { withBackend } from './dev-proxy'
import { createWebServer } from './web-server'

const portOf = (server: Server) =>
  new Promise<number>((resolve) =>
    server.listen(0, '127.0.0.1', () => resolve((server.address() as AddressInfo).port)),
  )

test('an event passes the web server and the dev proxy while its stream is still open', async () => {
  const fetch = async () => new EventStream([['delta', '您好']], 'stall').toResponse()
  const web = createWebServer({ backend: { fetch }, root: '.' })
  const webPort = await portOf(web)
  const proxy = createServer(withBackend(webPort)(() => {}))
  try {
    for (const port of [webPort, await portOf(proxy)]) {
      const headers = { 'accept-encoding': 'gzip' }
      const answer = await new Promise<IncomingMessage>((resolve) =>
        get({ host: '127.0.0.1', port, path: '/api/v1/ai/chat', headers }, resolve),
      )
      const first = await new Promise((resolve) => answer.once('data', resolve))
      answer.destroy()
      expect(String(first)).toBe('event: delta\ndata: "您好"\n\n')
    }
  } finally {
    for (const server of [proxy, web]) server.close().closeAllConnections()
  }
})
