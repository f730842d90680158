import { queryOptions } from '@tanstack/react-query'
import { normalizeConfigs } from '@/core/api/api'
import { read, write } from '@/core/api/request'
import { queryClient } from '@/core/query/query-client'

/** The whole store of configuration keys: all rows of a screen share this one read. */
export const configStore = queryOptions({
  queryKey: ['console', 'configs'],
  queryFn: async () => normalizeConfigs(await read('/api/v1/admin/configs')),
})

export async function saveConfig(body: { key: string; value: unknown }) {
  await write('/api/v1/admin/configs', { method: 'PUT', body })
  // Or the old value would show again until the store has been read anew.
  queryClient.setQueryData(
    configStore.queryKey,
    (store) => store && { ...store, configs: { ...store.configs, [body.key]: body.value } },
  )
}

/** What a `useAction` tells of a settings panel's save. */
export const savedTexts = (text: string) => ({
  done: { title: '已保存', text },
  failed: { title: '保存失败', otherwise: '仅总部可操作' },
})
