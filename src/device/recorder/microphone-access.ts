import { requestRecordingPermissionsAsync } from 'expo-audio'

export async function askMicrophone(): Promise<boolean> {
  return (await requestRecordingPermissionsAsync().catch(() => null))?.granted ?? false
}
