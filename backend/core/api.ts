import { type Context, Hono } from 'hono'
import { Answer, Refusal } from './answer'
import { type Audience, admit, type CallerOf } from './auth'
import { type Fields, type Reader, readJson } from './body'
import { once } from './idempotency'
import type { Db, Store } from './store'

/** What a handler works with. */
interface Call<To extends Audience, Body = Fields> {
  db: Db
  /** The backend's time in ms, the same throughout the request. */
  now: number
  caller: CallerOf<To>
  params: Record<string, string>
  query: URLSearchParams
  body: Body
  request: Request
}

/**
 * Answers a request within one transaction of the store, so it never waits: it returns the body,
 * or an `Answer`, or throws a `Refusal`, which undoes its changes.
 */
type Handler<To extends Audience, Body> = (call: Call<To, Body>) => unknown

interface Route {
  method: string
  path: string
  handle: (context: Context) => Response | Promise<Response>
}

/** Routes are declared with their whole path, who may call them, and their handler. */
export type Api = ReturnType<typeof createApi>['api']

export function createApi(store: Store, clock: () => number) {
  const app = new Hono()

  // The apps set their timers by it.
  app.use(async (context, next) => {
    await next()
    context.res.headers.set('date', new Date(clock()).toUTCString())
  })
  app.notFound(() =>
    new Refusal(404, 'NOT_FOUND', '接口不存在或暂未开通，请稍后重试').answer.toResponse(),
  )
  app.onError((error, { req }) => {
    if (error instanceof Refusal) return error.answer.toResponse()
    console.error(`[backend] ${req.method} ${req.path}`, error)
    return new Refusal(500, 'INTERNAL', '系统繁忙，请稍后重试').answer.toResponse()
  })

  const routes = new Map<string, Route>()
  const declare = (method: string, path: string, handle: Route['handle']) => {
    const name = `${method} ${path.replace(/:\w+/g, ':')}`
    if (routes.has(name)) throw new Error(`${method} ${path} is declared twice`)
    routes.set(name, { method, path, handle })
  }

  /** "/orders/periodic" comes before "/orders/:id", whichever areas declare them. */
  const mount = () => {
    const vagueness = ({ path }: Route) => path.split(/[:*]/).length
    const exactFirst = [...routes.values()].sort((a, b) => vagueness(a) - vagueness(b))
    for (const { method, path, handle } of exactFirst) app.on(method, path, handle)
    return app
  }

  const read = <To extends Audience>(path: string, to: To, handler: Handler<To, undefined>) => {
    declare('GET', path, (context) => respond(context, to, handler, undefined))
  }

  const write =
    (method: string) =>
    <To extends Audience, Body = Fields>(
      path: string,
      to: To,
      handler: Handler<To, Body>,
      reader = readJson as unknown as Reader<Body>,
    ) => {
      declare(method, path, async (context) => {
        // Strangers are turned away before their body is read, and once more with it below.
        store.transact((db) => admit(db, context.req.raw, to, clock()))
        const { body, fingerprint } = await reader(context.req.raw, clock())
        return respond(context, to, handler, body, fingerprint)
      })
    }

  const respond = <To extends Audience, Body>(
    context: Context,
    to: To,
    handler: Handler<To, Body>,
    body: Body,
    fingerprint?: string,
  ): Response => {
    const request = context.req.raw
    const { pathname, search, searchParams } = new URL(request.url)
    const answer = store.transact((db) => {
      const now = clock()
      const caller = admit(db, request, to, now) as CallerOf<To>
      const call = {
        db,
        now,
        caller,
        params: context.req.param(),
        query: searchParams,
        body,
        request,
      }
      const handle = () => settle(store, () => handler(call))

      const key = request.headers.get('idempotency-key')
      if (!key || fingerprint === undefined) return handle()
      const content = [request.method, pathname + search, fingerprint]
      return once(db, { key, caller: caller?.id ?? 0, request: content, now }, handle)
    })
    return answer.toResponse()
  }

  const api = {
    get: read,
    post: write('POST'),
    put: write('PUT'),
    patch: write('PATCH'),
    delete: write('DELETE'),
  }
  return { api, mount }
}

/** A refusal becomes an answer here, after its changes are undone and before the commit. */
function settle(store: Store, handle: () => unknown): Answer {
  try {
    const result = store.transact(handle)
    return result instanceof Answer ? result : new Answer(200, result ?? {})
  } catch (error) {
    if (error instanceof Refusal) return error.answer
    throw error
  }
}
