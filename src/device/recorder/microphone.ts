import { AudioModule, type RecordingOptions, requestNotificationPermissionsAsync } from 'expo-audio'
import { File } from 'expo-file-system'
import { Platform } from 'react-native'
import { leaveModeForRecording, setModeForRecording } from '../sound/audio-mode'
import { type Microphone, SPEECH_BITS_PER_SECOND, type Take, type TakeFile } from './take'

/**
 * How speech is recorded. AAC as a plain stream can be played up to wherever the system has killed
 * the app, while an m4a file gets its index only when it is stopped. And it is not kept in the
 * cache, which the system empties.
 */
const SPEECH: RecordingOptions = {
  directory: 'document',
  extension: '.aac',
  sampleRate: 22_050,
  numberOfChannels: 1,
  bitRate: SPEECH_BITS_PER_SECOND,
  android: { outputFormat: 'aac_adts', audioEncoder: 'aac' },
  ios: { outputFormat: 'aac ', audioQuality: 64 },
  web: {},
}

/**
 * Whether the app may record with the screen off. Android allows that only while a notification
 * says so.
 */
async function mayRecordInBackground() {
  if (Platform.OS !== 'android' || Platform.Version < 33) return true
  return (await requestNotificationPermissionsAsync().catch(() => null))?.granted ?? false
}

/** Starts a take. `onLost` tells that the system has ended it. */
export async function openMicrophone(onLost: () => void): Promise<Microphone> {
  let recorder: InstanceType<typeof AudioModule.AudioRecorder> | undefined
  const release = async () => {
    recorder?.release()
    await leaveModeForRecording().catch(() => {})
  }
  try {
    await setModeForRecording({ inBackground: await mayRecordInBackground() })
    recorder = new AudioModule.AudioRecorder({ ...SPEECH, ...Platform.select<object>(SPEECH) })
    await recorder.prepareToRecordAsync(SPEECH)
    recorder.record()
    if (!recorder.uri) throw new Error('The recorder has no file')
    const watch = recorder.addListener('recordingStatusUpdate', ({ isFinished, hasError }) => {
      if (isFinished || hasError) onLost()
    })
    return {
      take: { id: recorder.uri, type: 'audio/aac', extension: 'aac' },
      async stop() {
        watch.remove()
        await recorder?.stop().catch(() => {})
        await release()
      },
    }
  } catch (error) {
    await release()
    throw error
  }
}

/** Does nothing: a phone runs the app once, and nobody else has the microphone. */
export async function stopOtherTabs() {}
export const outlastOtherTabs = async (_signal: AbortSignal) => false

export async function openTake({ id }: Take): Promise<TakeFile | undefined> {
  const { exists, size } = new File(id)
  return exists && size > 0 ? { uri: id, size, close() {} } : undefined
}

export async function deleteTake({ id }: Take) {
  const file = new File(id)
  if (file.exists) file.delete()
}
