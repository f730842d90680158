import { decode, encodeURL } from 'js-base64'

function report(what: string, error: unknown) {
  console.log('[SafeRouter]', what, error instanceof Error ? error.message : 'Unknown error')
}

/** Writes parameters in Base64, in the alphabet that a URL leaves alone. */
export function packParams(params: object) {
  try {
    return encodeURL(JSON.stringify(params))
  } catch (error) {
    report('serialize failed:', error)
    return ''
  }
}

/** Reads packed parameters; nothing for a payload that is absent, broken or without entries. */
export function unpackParams(payload: unknown) {
  if (typeof payload !== 'string' || payload === '') return undefined
  try {
    const params: unknown = JSON.parse(decode(payload))
    const isRecord = typeof params === 'object' && params !== null && !Array.isArray(params)
    return isRecord && Object.keys(params).length > 0 ? params : undefined
  } catch (error) {
    report('deserialize failed:', error)
    return undefined
  }
}
