import { useRef, useState } from 'react'
import { ApiError } from '@/core/api/api'
import { randomUUID } from '@/core/api/random-uuid'
import { useAction } from '@/core/query/use-action'

type Post = (content: string, idempotencyKey: string) => Promise<unknown>
type Failed = string | ((error: unknown) => string)

/**
 * A message being written, as the properties of a `Composer`. One that got no answer may have
 * arrived: sent again it goes under the same key, so that it arrives once.
 */
export function useDraft(post: Post, failed: Failed) {
  const [value, setValue] = useState('')
  const inDoubt = useRef<{ content: string; key: string }>(null)

  const send = useAction(
    async (content: string) => {
      const key = inDoubt.current?.content === content ? inDoubt.current.key : randomUUID()
      inDoubt.current = { content, key }
      await post(content, key).catch((error) => {
        if (error instanceof ApiError && error.status < 500) inDoubt.current = null
        throw error
      })
      inDoubt.current = null
    },
    {
      failed,
      // What was typed meanwhile stays.
      onDone: (_, content) => setValue((now) => (now.trim() === content ? '' : now)),
    },
  )

  return {
    value,
    onChangeText: setValue,
    busy: send.isBusy,
    onSend() {
      if (value.trim()) void send.run(value.trim())
    },
  }
}
