import AsyncStorage from '@react-native-async-storage/async-storage'

/** The device's key-value store. It is readable by whoever holds the device: no secrets here. */
export const localStore = {
  get: (key: string): Promise<string | null> => AsyncStorage.getItem(key),
  set: (key: string, text: string): Promise<void> => AsyncStorage.setItem(key, text),
  remove: (...keys: string[]): Promise<void> => AsyncStorage.multiRemove(keys),
}
