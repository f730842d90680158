import { queryOptions } from '@tanstack/react-query'
import { normalizeConfigs, type Versioned } from '@/core/api/api'
import { read, write } from '@/core/api/request'
import { queryClient } from '@/core/query/query-client'

/** The whole store of configuration keys: all rows of a screen share this one read. */
export const configStore = queryOptions({
  queryKey: ['console', 'configs'],
  async queryFn() {
    type Answer = { versions?: Record<string, string | undefined> }
    const answer = await read<Answer>('/api/v1/admin/configs')
    return { ...normalizeConfigs(answer), versions: answer.versions ?? {} }
  },
})

/** Saves a key. The `version` is that of the value which its form began from. */
export async function saveConfig({ version, ...body }: Versioned<{ key: string; value: unknown }>) {
  const saved = await write<Versioned>('/api/v1/admin/configs', { method: 'PUT', body, version })
  // The cache gets the new value, or the old one would show again until the store has been read
  // anew.
  queryClient.setQueryData(
    configStore.queryKey,
    (store) =>
      store && {
        ...store,
        configs: { ...store.configs, [body.key]: body.value },
        versions: { ...store.versions, [body.key]: saved.version },
      },
  )
}

/** What a `useAction` tells of a settings panel's save. */
export const savedTexts = (text: string) => ({
  done: { title: '已保存', text },
  failed: { title: '保存失败', otherwise: '仅总部可操作' },
})
