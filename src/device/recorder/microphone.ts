import {
  AudioModule,
  type RecorderState,
  type RecordingOptions,
  requestNotificationPermissionsAsync,
} from 'expo-audio'
import { File, Paths } from 'expo-file-system'
import { AppState, Platform } from 'react-native'
import { within } from '@/core/within'
import { leaveModeForRecording, setModeForRecording } from '../sound/audio-mode'
import {
  MICROPHONE_WAIT,
  type Microphone,
  SPEECH_BITS_PER_SECOND,
  type Take,
  type TakeFile,
} from './take'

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

let hasAskedToNotify = false

/** Android shows in a notification that the app records with the screen off. It records anyway. */
async function askToNotify() {
  if (Platform.OS !== 'android' || Platform.Version < 33 || hasAskedToNotify) return
  hasAskedToNotify = true
  await within(MICROPHONE_WAIT, requestNotificationPermissionsAsync()).catch(() => {})
}

/**
 * Fails when the phone does not answer. What is given up must change nothing afterwards: by then
 * another take may run.
 */
async function inTime(step: Promise<unknown>) {
  if ((await within(MICROPHONE_WAIT, step)) === 'timeout') throw new Error('The phone is silent')
}

/** Starts a take. `onLost` tells that the system has ended it, which it does not always say. */
export async function openMicrophone(onLost: () => void): Promise<Microphone> {
  // Android lets an app begin, but hears nothing, while it is out of sight.
  if (Platform.OS === 'android' && AppState.currentState !== 'active') {
    throw new Error('The app is out of sight')
  }
  let recorder: InstanceType<typeof AudioModule.AudioRecorder> | undefined
  const release = async () => {
    recorder?.release()
    await inTime(leaveModeForRecording()).catch(() => {})
  }
  try {
    await askToNotify()
    await inTime(setModeForRecording())
    recorder = new AudioModule.AudioRecorder({ ...SPEECH, ...Platform.select<object>(SPEECH) })
    await inTime(recorder.prepareToRecordAsync(SPEECH))
    recorder.record()
    if (!recorder.uri || !recorder.isRecording) throw new Error('The recorder does not run')
    return watched(recorder, release, onLost)
  } catch (error) {
    const file = recorder?.uri
    await release()
    if (file) await deleteTake(takeAt(file)).catch(() => {})
    throw error
  }
}

function watched(
  recorder: InstanceType<typeof AudioModule.AudioRecorder>,
  release: () => Promise<void>,
  onLost: () => void,
): Microphone {
  let hasEnded = false
  const watch = recorder.addListener('recordingStatusUpdate', ({ isFinished, hasError }) => {
    if (!isFinished && !hasError) return
    hasEnded = true
    onLost()
  })
  return {
    take: takeAt(recorder.uri as string),
    state() {
      if (hasEnded || !recorder.isRecording) return 'ended'
      const status: RecorderState & { isSilenced?: boolean } = recorder.getStatus()
      return status.isSilenced ? 'silent' : 'recording'
    },
    async stop() {
      watch.remove()
      await inTime(recorder.stop()).catch(() => {})
      await release()
    },
  }
}

/**
 * A take is known by its folder and name among the app's documents, which lie elsewhere after each
 * update of an iPhone's app.
 */
const takeAt = (uri: string): Take => ({
  id: uri.split('/').slice(-2).join('/'),
  type: 'audio/aac',
  extension: 'aac',
})

const fileOf = ({ id }: Take) => new File(Paths.document, id)

/** Does nothing: a phone runs the app once, and nobody else has the microphone. */
export async function stopOtherTabs() {}

export async function openTake(take: Take): Promise<TakeFile | undefined> {
  const { uri, exists, size } = fileOf(take)
  // One that was never written to holds nothing; one that is not there must not count as sent.
  if (!exists) throw new Error(`No recording ${take.id}`)
  return size > 0 ? { uri, size, close() {} } : undefined
}

export async function deleteTake(take: Take) {
  const file = fileOf(take)
  if (file.exists) file.delete()
}
