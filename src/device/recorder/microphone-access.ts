import { getRecordingPermissionsAsync, requestRecordingPermissionsAsync } from 'expo-audio'

export async function askMicrophone(): Promise<boolean> {
  return (await requestRecordingPermissionsAsync().catch(() => null))?.granted ?? false
}

/** Whether the user lets the app record. Asks her nothing. */
export async function isMicrophoneAllowed(): Promise<boolean> {
  return (await getRecordingPermissionsAsync().catch(() => null))?.granted ?? false
}
