import { useState } from 'react'
import { type Failed, useAction } from '@/core/query/use-action'

type Post = (content: string) => Promise<unknown>

/** Holds a message that is being written, as the properties of a `Composer`. */
export function useDraft(post: Post, failed: Failed) {
  const [value, setValue] = useState('')

  const send = useAction(post, {
    failed,
    // What was typed meanwhile stays.
    onDone: (_, content) => setValue((now) => (now.trim() === content ? '' : now)),
  })

  return {
    value,
    onChangeText: setValue,
    busy: send.isBusy,
    onSend() {
      if (value.trim()) void send.run(value.trim())
    },
  }
}
