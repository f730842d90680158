import { setAudioModeAsync } from 'expo-audio'

/**
 * A phone has one audio mode for the whole app, and each change sets all of it: a sound that set
 * its own would end a running recording.
 */
let isRecording = false

export const isModeForRecording = () => isRecording

/** Who taps to hear something wants to hear it, also with the phone on silent. */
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
