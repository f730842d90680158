import { readdirSync, readFileSync } from 'node:fs'
import * as sms from '../auth/sms-sending'
import { clientOf } from '../client'
import * as inbox from '../console/inbox'
import { accounts } from '../core/auth'
import type { Login } from '../core/levers'
import type { Platform } from '../core/platform'
import { mallOrders } from '../mall/order-record'
import { CAREGIVER_WORDS, FAMILY_WORDS } from '../orders/order-notices'
import { serviceOrders } from '../orders/order-record'
import { createOrderWorld } from '../orders/order-test-world'
import * as speech from './notices'

/** Staff whose inboxes differ. Together the first and `CITY` see all that is told. */
const DESKS = [
  'hq',
  'hq-ops',
  'hq-cs',
  'hq-qc',
  'hq-finance',
  'chengdu',
  'chengdu-cs',
  'chengdu-dispatch',
  'chengdu-finance',
  'chongqing',
]

/** Reads also what headquarters has handed on. */
const CITY = 'chengdu'

const WANG = '13800000101'
const LIN = '13800000001'

/** What a notice is about: by that the apps know where its reader can see to it. */
const WAYS = [
  ...(['order_id', 'mall_order_id', 'complaint_id', 'plan_id', 'elder_id'] as const),
  ...(['ticket_id', 'topic'] as const),
] as const

type Told = [who: string, what: string]

/** A world in which every step has to succeed, and that notes who is told what. */
export function createToldWorld() {
  const { backend, wait, play } = createOrderWorld()
  backend.transact((db) => {
    // Other families' orders would run out between the rows, and so would unpaid goods.
    const family = db(accounts).find({ role: 'family', phone: LIN })!
    const others = db(serviceOrders).list(({ accountId }) => accountId !== family.id)
    for (const { id } of others) db(serviceOrders).remove(id)
    for (const { id } of db(mallOrders).list({ status: 'pending_payment' }))
      db(mallOrders).remove(id)
  })
  const as = (login?: Login) => {
    const ask = clientOf(backend, login)
    return async (method: string, path: string, body?: object) => {
      const answer = await ask(method, `/api/v1/${path}`, { body })
      if (answer.status >= 300) throw new Error(`${path}: ${JSON.stringify(answer.body)}`)
      return answer.body
    }
  }
  return {
    backend,
    wait,
    play,
    as,
    family: as({ role: 'family', phone: LIN }),
    caregiver: as({ role: 'caregiver', phone: WANG }),
    hq: as({ username: 'hq' }),
    guest: as(),
    /** The id of the newest record of a collection. */
    newest: (name: string) => backend.levers.records(name).at(-1)!.id,
    idOf: (phone: string) => backend.transact((db) => db(accounts).find({ phone })!.id),
    told: listenTo(backend),
    /** The titles of the notices that lead to no page. */
    deadEnds: () =>
      backend
        .transact((db) => db(speech.notices).list())
        .filter((notice) => WAYS.every((way) => notice[way] === undefined))
        .map(({ title }) => title),
  }
}

/** Gives a function that tells what everybody was told since its last call. */
function listenTo(backend: Platform) {
  const desks = DESKS.map((username) => ({ username, ask: clientOf(backend, { username }) }))
  const inboxOf = async ({ ask }: (typeof desks)[number]): Promise<Item[]> =>
    (await ask('GET', '/api/v1/admin/inbox')).body.items
  const [hq] = desks
  const city = desks.find(({ username }) => username === CITY)!

  let heard = { notices: 0, sms: 0, items: new Set<string>() }
  return async () => {
    // The first: what is due by the clock happens before any request.
    const known = await inboxOf(hq!)
    const handedOn = (await inboxOf(city)).filter(({ id }) => !known.some((one) => one.id === id))
    const items = [...handedOn, ...known]
    const all: Told[] = []
    const noticesNow = backend.transact((db) => db(speech.notices).list())
    for (const { id, accountId, title, content } of noticesNow) {
      if (id > heard.notices) all.push([nameOf(backend, { id: accountId }), `${title}：${content}`])
    }
    const smsNow = backend.levers.smsOutbox()
    for (const { id, phone, text } of smsNow) {
      if (id > heard.sms) all.push([`${nameOf(backend, { phone })} by SMS`, text])
    }
    const fresh = items.filter((item) => !item.read && !heard.items.has(newsOf(item)))
    const inboxes = fresh.length > 0 ? await Promise.all(desks.map(inboxOf)) : []
    for (const item of fresh.reverse()) {
      const readers = desks.filter((_, at) => inboxes[at]!.some(({ id }) => id === item.id))
      const who = readers.map(({ username }) => username).join(' ')
      all.push([who, `${item.waits ? '待处理 · ' : ''}${item.title}：${item.summary}`])
    }
    heard = {
      notices: noticesNow.at(-1)?.id ?? 0,
      sms: smsNow.at(-1)?.id ?? 0,
      items: new Set([...heard.items, ...items.map(newsOf)]),
    }
    return together(all)
  }
}

interface Item {
  id: string
  title: string
  summary?: string
  createdAt?: string
  read: boolean
  waits?: boolean
}

const newsOf = ({ id, createdAt, title, summary }: Item) => [id, createdAt, title, summary].join()

/** The sample family and caregiver by their part alone. */
function nameOf(backend: Platform, who: { id: number } | { phone: string }) {
  const account = backend.transact((db) => db(accounts).find(who))
  if (!account) return 'a guest'
  const { role, phone, profile } = account
  const isSample = phone === WANG || phone === LIN
  return isSample ? role : `${role} ${profile.realName ?? 'without a name'}`
}

const sameEachTime = (text: string) =>
  text
    .replace('【晴禾乐居】', '')
    .replace(/(QH|M|验证码)\d{6,}/g, '$1…')
    .replaceAll('\n', '<br>')

/** Names all who are told the same on one row. */
function together(all: Told[]) {
  const rows: Told[] = []
  for (const [who, text] of all) {
    const what = sameEachTime(text)
    const same = rows.find((row) => row[1] === what && !row[0].split(', ').includes(who))
    if (same) same[0] += `, ${who}`
    else rows.push([who, what])
  }
  return rows
}

/** What everything that is told goes through. */
const SPEAKERS = [
  [speech, 'tell'],
  [inbox, 'leaveInInbox'],
  [sms, 'sendSms'],
  [sms, 'sendVerdictSms'],
] as const

const CALL =
  /(?<!function |const )\b(tell(?!OfRecording)\w*|notify|leaveInInbox|send\w*Sms)\((?!\{)/

/** Where the code speaks, as "orders/reviews.ts:65". Samples may, and the wrappers of SMS do. */
const speakingLines = () =>
  readdirSync('backend', { recursive: true, encoding: 'utf8' })
    .filter((file) => /(?<!test|world)\.ts$/.test(file) && !/sample-|sms-sending/.test(file))
    .flatMap((file) =>
      readFileSync(`backend/${file}`, 'utf8')
        .split('\n')
        .flatMap((line, at) => (CALL.test(line) ? `${file}:${at + 1}` : [])),
    )

/** Notes from now on which lines and words of the code are heard. Gives a function that names the rest. */
export function watchSpeakers() {
  const heard = new Set<string>()
  for (const [module, name] of SPEAKERS) {
    const speak = module[name as never] as (...said: unknown[]) => unknown
    jest.spyOn(module, name as never).mockImplementation(((...said: unknown[]) => {
      const { stack = '' } = new Error()
      for (const [, line] of stack.matchAll(/\/backend\/(\S+:\d+):\d+/g)) heard.add(line!)
      return speak(...said)
    }) as never)
  }
  const words = Object.entries({ FAMILY_WORDS, CAREGIVER_WORDS }).flatMap(([table, byMove]) =>
    Object.keys(byMove).map((move) => ({
      name: `${table}.${move}`,
      spy: jest.spyOn(byMove as Record<string, () => unknown>, move),
    })),
  )
  return () => [
    ...speakingLines().filter((line) => !heard.has(line)),
    ...words.flatMap(({ name, spy }) => (spy.mock.calls.length > 0 ? [] : name)),
  ]
}
