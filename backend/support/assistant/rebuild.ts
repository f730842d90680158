import { localTime } from '../../core/clock'
import type { Scene } from '../../core/levers'
import { FACTS, factsNow, isSynced, keyOf, TEXTS } from './facts'
import { knowledgeEntries } from './knowledge'

/** Brings the entries that staff read and edit in line with what is offered now. */
export function rebuildKnowledge({ db, now }: Scene) {
  const entries = db(knowledgeEntries)
  const synced = entries.list(isSynced)
  const left = new Map(synced.map((entry) => [keyOf(entry), entry]))
  const stamp = { updated_at: localTime(now), updated_by: '系统同步' }
  let indexed = 0
  let skipped = 0

  for (const source of factsNow({ db, now })) {
    const old = left.get(keyOf(source))
    left.delete(keyOf(source))
    // A price is never the staff's to keep.
    const fields = [...TEXTS.filter((name) => !old?.edited?.includes(name)), ...FACTS]
    if (old && !old.isWithdrawn && fields.every((name) => old[name] === source[name])) {
      skipped++
      continue
    }
    indexed++
    if (!old) entries.insert({ ...source, ...stamp, status: 'on' })
    else {
      entries.update(old.id, {
        ...Object.fromEntries(fields.map((name) => [name, source[name]])),
        ...stamp,
        status: old.isWithdrawn ? 'on' : old.status,
        isWithdrawn: undefined,
      })
    }
  }
  for (const { id, status } of left.values()) {
    if (status !== 'on') continue
    entries.update(id, { ...stamp, status: 'off', isWithdrawn: true })
    indexed++
  }
  return { indexed, skipped, errors: [] }
}
