import { ReadableStream } from 'node:stream/web'
import { Answer } from '../../core/answer'

export type StreamEvent = [name: string, data: unknown]

/** How a stream ends after its last event: closed, open in silence, or with a lost connection. */
export type StreamEnd = 'close' | 'stall' | 'break'

const PAUSE_MS = 40

/** Server-sent events, one after the other. What they tell is saved before the first goes out. */
export class EventStream extends Answer {
  constructor(
    private readonly events: StreamEvent[],
    private readonly end: StreamEnd = 'close',
  ) {
    super(200, undefined, {
      'content-type': 'text/event-stream; charset=utf-8',
      // Servers on the way must neither pack nor collect it.
      'cache-control': 'no-store, no-transform',
      'x-accel-buffering': 'no',
    })
  }

  override toResponse() {
    const waiting = [...this.events]
    let timer: ReturnType<typeof setTimeout>
    const body = new ReadableStream<Uint8Array>({
      start: (stream) => {
        const next = () => {
          const event = waiting.shift()
          if (event) {
            stream.enqueue(Buffer.from(`event: ${event[0]}\ndata: ${JSON.stringify(event[1])}\n\n`))
            timer = setTimeout(next, PAUSE_MS)
          } else if (this.end === 'close') stream.close()
          else if (this.end === 'break') stream.error(new TypeError('Connection lost'))
        }
        next()
      },
      cancel: () => clearTimeout(timer),
    })
    return new Response(body as BodyInit, { headers: this.headers })
  }
}
