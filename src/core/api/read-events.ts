import { createParser } from 'eventsource-parser'
import { fetch } from 'expo/fetch'
import { ApiError, NoAnswer } from './api-error'
import { BASE } from './base'

type Options = {
  body: unknown
  token: string | null
  signal: AbortSignal
  /** Called when the headers have come. */
  onOpen: () => void
  /** Called for each event. What it throws ends the stream. */
  onEvent: (name: string, data: string) => void
}

/**
 * Posts once and reads server-sent events until the server closes the stream. It has no time limit
 * of its own, and a refused token ends no session.
 */
export async function readEvents(path: string, { body, token, signal, onOpen, onEvent }: Options) {
  const response = await fetch(BASE + path, {
    method: 'POST',
    headers: {
      'Content-Type': 'application/json',
      ...(token && { Authorization: `Bearer ${token}` }),
    },
    body: JSON.stringify(body),
    signal,
  })
  if (!response.ok) throw new ApiError(response.status, null)
  // A wireless network's login page is no stream without events.
  const isPage = response.headers.get('content-type')?.includes('html')
  if (!response.body || isPage || signal.aborted) throw new NoAnswer()
  onOpen()

  const reader = response.body.getReader()
  // The reader is cancelled by hand: not every platform ends a waiting read when its request is
  // aborted.
  signal.addEventListener('abort', () => void reader.cancel().catch(() => {}))
  const decoder = new TextDecoder()
  const parser = createParser({ onEvent: ({ event = 'message', data }) => onEvent(event, data) })
  for (;;) {
    const { done, value } = await reader.read()
    if (signal.aborted) throw new NoAnswer()
    if (done) return
    parser.feed(decoder.decode(value, { stream: true }))
  }
}
