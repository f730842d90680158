const http = require('node:http')
const { pipeline } = require('node:stream')

/**
 * Whether a path is the API's, judged as the backend will read it: "/api/v1/../../_levers/…" is
 * not.
 */
const isApiPath = (path) =>
  path.startsWith('/api/v1/') && new URL(path, 'http://localhost').pathname.startsWith('/api/v1/')

/**
 * Passes the apps' requests on to the backend, and all others to `metro`. The dev server listens to
 * the whole network, so the backend is told that they are not this machine's own.
 */
exports.withBackend = (port) => (metro) => (request, response, next) => {
  const { method, url: path } = request
  if (!isApiPath(path)) return metro(request, response, next)
  const headers = { ...request.headers, 'x-forwarded-for': String(request.socket.remoteAddress) }
  const passed = http.request({ host: '127.0.0.1', port, method, headers, path })
  passed.on('response', (answer) => {
    response.writeHead(answer.statusCode, answer.headers)
    pipeline(answer, response, () => {})
  })
  passed.on('error', () => response.destroy())
  // A caller who is gone must not leave the backend waiting for the rest of a body.
  response.on('close', () => passed.destroy())
  request.pipe(passed)
}
