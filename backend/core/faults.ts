/** What happens to the next requests of a path, as a bad network or server would have it. */
export interface Fault {
  /** A whole path, or the beginning of several before a "*". */
  path: string
  method?: string
  /** How many requests it befalls: one, unless said. */
  times?: number
  /** The status to answer with; the request is then not handled. A text body is an HTML page. */
  status?: number
  body?: unknown
  /** The connection breaks before the request is handled, or after: then its changes are saved. */
  lost?: 'request' | 'answer'
  /** The request is handled at once, its answer comes so many ms later. */
  delay?: number
}

type Handle = (request: Request) => Response | Promise<Response>

export function createFaults() {
  let planned: Fault[] = []

  const take = ({ method, url }: Request) => {
    const { pathname } = new URL(url)
    const fault = planned.find(
      ({ path, method: only = method }) =>
        only === method &&
        (path.endsWith('*') ? pathname.startsWith(path.slice(0, -1)) : pathname === path),
    )
    if (fault) {
      fault.times = (fault.times ?? 1) - 1
      planned = planned.filter(({ times }) => times !== 0)
    }
    return fault
  }

  return {
    plan: (fault: Fault) => void planned.push({ ...fault }),
    clear() {
      planned = []
    },
    /** Passes a request on, unless a fault is planned for it. */
    async pass(request: Request, handle: Handle, hangUp: () => void): Promise<Response> {
      const fault = take(request)
      if (!fault) return handle(request)

      const isHandled = fault.lost !== 'request' && fault.status === undefined
      const answer = isHandled ? await handle(request) : pageOrJson(fault)
      if (fault.delay) await wait(fault.delay, request.signal)
      if (!fault.lost) return answer
      hangUp()
      throw new TypeError('Connection lost')
    },
  }
}

function pageOrJson({ status = 500, body = { error: '系统繁忙，请稍后重试' } }: Fault) {
  const isPage = typeof body === 'string'
  return new Response(isPage ? body : JSON.stringify(body), {
    status,
    headers: { 'content-type': isPage ? 'text/html; charset=utf-8' : 'application/json' },
  })
}

/** The wait ends when the caller gives up, like a real connection. */
function wait(ms: number, signal: AbortSignal) {
  return new Promise<void>((resolve, reject) => {
    const giveUp = () => {
      clearTimeout(timer)
      reject(signal.reason)
    }
    const timer = setTimeout(() => {
      signal.removeEventListener('abort', giveUp)
      resolve()
    }, ms)
    if (signal.aborted) giveUp()
    else signal.addEventListener('abort', giveUp, { once: true })
  })
}
