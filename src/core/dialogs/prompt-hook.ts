import { type AlertButton, Alert as PlatformAlert } from 'react-native'
import { showPrompt } from './dialog-bus'

type Answer = (text: string) => void

/**
 * Importing this file sends the platform's own text prompt, which only iOS has, to the dialog bus.
 */
PlatformAlert.prompt = (title, message, callbackOrButtons, _type, defaultValue, keyboardType) => {
  showPrompt({
    title,
    content: message,
    defaultValue,
    keyboardType,
    ...(typeof callbackOrButtons === 'function'
      ? { onSubmit: callbackOrButtons as Answer }
      : Array.isArray(callbackOrButtons) && pairOf(callbackOrButtons)),
  })
}

/** The first button that is no "cancel" submits, the first "cancel" cancels. */
function pairOf(buttons: AlertButton[]) {
  const submit = buttons.find((button) => button.style !== 'cancel') ?? buttons[0]
  const cancel = buttons.find((button) => button.style === 'cancel')
  return {
    onSubmit: submit?.onPress as Answer | undefined,
    onCancel: () => (cancel?.onPress as Answer | undefined)?.(''),
  }
}
