import { Alert } from '../dialogs/dialog-bus'

export type ToastType = 'success' | 'error' | 'info'
export type ToastMessage = { type: ToastType; text1: string; text2?: string }

type Listener = (toast: ToastMessage | null) => void

/** The toast display of the root layout, as long as it is mounted. */
let display: Listener | null = null

export function mountToastDisplay(listener: Listener) {
  display = listener
  return () => {
    if (display === listener) display = null
  }
}

export const Toast = {
  /** Shows a toast. Gives false when no display is mounted for it. */
  show({ type, text1, text2 }: ToastMessage) {
    display?.({ type, text1, text2 })
    return display !== null
  },
}

/** Shows results that must not be missed: without a toast display they come as a dialog. */
export function safeToast(type: ToastType, text1: string, text2?: string) {
  try {
    if (Toast.show({ type, text1, text2 })) return
  } catch {
    // The dialog below is the answer to this.
  }
  try {
    Alert.alert(text1, text2 ?? '')
  } catch {
    // A message that cannot be shown must not break what it reports on.
  }
}
