import { setAudioModeAsync } from 'expo-audio'

/**
 * Whether the audio mode is that of a recording. A phone has one mode for the whole app, and each
 * change sets all of it: a sound that set its own would end a running recording.
 */
let isRecording = false

export const isModeForRecording = () => isRecording

/**
 * Lets sounds be heard, also with the phone on silent: who taps to hear something wants to hear it.
 */
export async function setModeForPlaying() {
  if (!isRecording) await setAudioModeAsync({ playsInSilentMode: true })
}

export async function setModeForRecording({ inBackground }: { inBackground: boolean }) {
  isRecording = true
  await setAudioModeAsync({
    playsInSilentMode: true,
    allowsRecording: true,
    allowsBackgroundRecording: inBackground,
  })
}

export function leaveModeForRecording() {
  isRecording = false
  return setModeForPlaying()
}
