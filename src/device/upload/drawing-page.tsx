import { useEffect, useEffectEvent, useRef, useState } from 'react'
import { View } from 'react-native'
import { WebView } from 'react-native-webview'
import { palette } from '@/core/ui/theme'
import { stampOf } from './watermark-rules'

/**
 * Phones have no drawing surface of their own, but a web page brings one. It works in a process
 * apart: a photo too large for the memory ends the page, not the app.
 */
const PAGE = `<!doctype html><meta charset="utf-8"><canvas></canvas><script>
const canvas = document.querySelector('canvas')
const context = canvas.getContext('2d')
const tell = (message) => window.ReactNativeWebView.postMessage(JSON.stringify(message))
const image = new Image()

function load(photo, text) {
  image.onerror = () => tell({ error: '水印源图解码失败' })
  image.onload = () => {
    context.font = 'bold 100px sans-serif'
    const textWidth = context.measureText(text).width / 100
    tell({ width: image.naturalWidth, height: image.naturalHeight, textWidth })
  }
  image.src = 'data:image/jpeg;base64,' + photo
}

function stamp({ text, size, left, baseline, stroke }) {
  canvas.width = image.naturalWidth
  canvas.height = image.naturalHeight
  context.fillStyle = '${palette.white}'
  context.fillRect(0, 0, canvas.width, canvas.height)
  context.drawImage(image, 0, 0)
  context.font = 'bold ' + size + 'px sans-serif'
  context.lineWidth = stroke
  context.lineJoin = 'round'
  context.strokeStyle = '${palette.watermarkOutline}'
  context.strokeText(text, left, baseline)
  context.fillStyle = '${palette.watermark}'
  context.fillText(text, left, baseline)
  // A canvas that is too large for the phone stays empty, without an error.
  if (context.getImageData(0, 0, 1, 1).data[3] !== 255) return tell({ error: '水印画布创建失败' })
  tell({ jpeg: canvas.toDataURL('image/jpeg', 0.92).split(',')[1] })
}
</script>`

/** What the page tells: the photo's size, then the stamped photo; or what went wrong. */
type PageMessage = {
  width?: number
  height?: number
  /** How wide the line is for each pixel of its size. */
  textWidth?: number
  jpeg?: string
  error?: string
}

type Job = {
  id: number
  photo: string
  text: string
  resolve: (jpeg: string) => void
  reject: (error: Error) => void
}

const TIME_LIMIT = 20_000
const NO_SURFACE = '水印画布创建失败'

let lastId = 0
/** The mounted `DrawingPage`s: each entry hands one a job. */
const hosts: ((job: Job) => void)[] = []

/** Writes a line on a photo; both photos are Base64. A `DrawingPage` must be mounted. */
export function drawOnPage(photo: string, text: string): Promise<string> {
  return new Promise((resolve, reject) => {
    const host = hosts.at(-1)
    if (!host) throw new Error(NO_SURFACE)
    lastId += 1
    host({ id: lastId, photo, text, resolve, reject })
  })
}

/** Shows nothing: whoever stamps photos has it among its views. */
export function DrawingPage() {
  const [jobs, setJobs] = useState<Job[]>([])
  useEffect(() => {
    const take = (job: Job) => setJobs((old) => [...old, job])
    hosts.push(take)
    return () => void hosts.splice(hosts.indexOf(take), 1)
  }, [])

  const finish = (job: Job) => setJobs((old) => old.filter((other) => other !== job))
  return jobs.map((job) => <Drawing key={job.id} job={job} onEnd={() => finish(job)} />)
}

function Drawing({ job, onEnd }: { job: Job; onEnd: () => void }) {
  const page = useRef<WebView>(null)
  const call = (name: string, ...values: unknown[]) =>
    page.current?.injectJavaScript(`${name}(${values.map((value) => JSON.stringify(value))});true`)

  const fail = (reason = NO_SURFACE) => {
    job.reject(new Error(reason))
    onEnd()
  }
  const hear = ({ error, jpeg, width = 0, height = 0, textWidth = 0 }: PageMessage) => {
    if (error) return fail(error)
    if (jpeg) {
      job.resolve(jpeg)
      return onEnd()
    }
    if (!(width > 0 && height > 0)) return fail('水印源图尺寸非法')
    call(
      'stamp',
      stampOf(job.text, { width, height }, (size) => size * textWidth),
    )
  }

  // The upload fails too when the screen is left or the page stays silent, so that nobody waits for
  // ever.
  const giveUp = useEffectEvent(() => fail())
  useEffect(() => {
    const timer = setTimeout(() => giveUp(), TIME_LIMIT)
    return () => {
      clearTimeout(timer)
      job.reject(new Error(NO_SURFACE))
    }
  }, [job])

  return (
    <View pointerEvents="none" style={{ position: 'absolute', width: 1, height: 1, opacity: 0 }}>
      <WebView
        ref={page}
        source={{ html: PAGE }}
        onLoadEnd={() => call('load', job.photo, job.text)}
        onMessage={({ nativeEvent }) => hear(JSON.parse(nativeEvent.data))}
        onRenderProcessGone={() => fail()}
        onContentProcessDidTerminate={() => fail()}
      />
    </View>
  )
}
