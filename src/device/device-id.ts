import { randomUUID } from '@/core/api/random-uuid'
import { localStore } from '@/core/storage/local-store'

const KEY = 'app_device_id_v1'

let id: Promise<string> | null = null

/** The installation's own id. It outlives logins; a broken store gives a new one for each run. */
export function getDeviceId(): Promise<string> {
  id ??= readOrCreate()
  return id
}

async function readOrCreate() {
  const created = randomUUID()
  try {
    const saved = await localStore.get(KEY)
    if (saved) return saved
    await localStore.set(KEY, created)
  } catch {
    // The new id serves this run.
  }
  return created
}
