import { setStringAsync } from 'expo-clipboard'

/** Copies a text, and says whether it is in the clipboard now. */
export const copyToClipboard = (text: string) => setStringAsync(text).catch(() => false)
