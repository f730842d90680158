import { failureText } from '@/core/api/api'
import { Alert } from '@/core/dialogs/dialog-bus'

/** Tells why a step of the work has failed, in the dialog that all its steps use. */
export const alertFailure = (title: string, error: unknown) =>
  Alert.alert(title, failureText(error, '请重试'))
