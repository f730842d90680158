export const listen = () => navigator.mediaDevices.getUserMedia({ audio: { channelCount: 1 } })

export function hangUp(stream?: MediaStream) {
  for (const track of stream?.getTracks() ?? []) track.stop()
}

/**
 * Asks for the microphone. One that is missing or busy has not been refused: it fails when it is
 * opened.
 */
export async function askMicrophone(): Promise<boolean> {
  try {
    hangUp(await listen())
    return true
  } catch (error) {
    return !(error instanceof DOMException && error.name === 'NotAllowedError')
  }
}

/** Whether the user lets the page record. Asks her nothing: a browser may have forgotten it. */
export async function isMicrophoneAllowed(): Promise<boolean> {
  const name = 'microphone' as PermissionName
  const found = await navigator.permissions?.query({ name }).catch(() => undefined)
  return found?.state === 'granted'
}
