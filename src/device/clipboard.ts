import { setStringAsync } from 'expo-clipboard'

/** Says whether the text is in the clipboard now. */
export const copyToClipboard = (text: string) => setStringAsync(text).catch(() => false)
