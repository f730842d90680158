import { setAudioModeAsync } from 'expo-audio'

/**
 * Whether the audio mode is that of a recording. A phone has one mode for the whole app, and each
 * change sets all of it: a sound that set its own would end a running recording.
 */
let isRecording = false

/**
 * Lets sounds be heard, also with the phone on silent: who taps to hear something wants to hear it.
 */
export async function setModeForPlaying() {
  if (!isRecording) await setAudioModeAsync({ playsInSilentMode: true })
}

/** Allows recordings, which go on with the screen off. */
export async function setModeForRecording() {
  isRecording = true
  await setAudioModeAsync({
    playsInSilentMode: true,
    allowsRecording: true,
    allowsBackgroundRecording: true,
  })
}

export function leaveModeForRecording() {
  isRecording = false
  return setModeForPlaying()
}
