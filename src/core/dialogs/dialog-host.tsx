import { usePathname } from 'expo-router'
import { useEffect, useRef, useState } from 'react'
import { ScrollView, View } from 'react-native'
import { Entrance } from '../overlay/entrance'
import { Overlay } from '../overlay/overlay-host'
import { KeyboardAvoid } from '../ui/keyboard-avoid'
import { useIsDesk } from '../ui/phone-column'
import { Press } from '../ui/press'
import { Text } from '../ui/text'
import { palette } from '../ui/theme'
import {
  type DialogAction,
  type DialogState,
  dismissActiveDialog,
  getDialogState,
  subscribeDialog,
} from './dialog-bus'

/** Draws the dialog of the bus above everything but toasts. Mounted once, by the root layout. */
export function DialogHost() {
  const [{ dialog, serial }, setShown] = useState(() => ({ dialog: getDialogState(), serial: 0 }))
  useEffect(
    () => subscribeDialog((next) => setShown((old) => ({ dialog: next, serial: old.serial + 1 }))),
    [],
  )

  const path = usePathname()
  const seenPath = useRef(path)
  useEffect(() => {
    if (seenPath.current === path) return
    seenPath.current = path
    dismissActiveDialog()
  }, [path])

  // A dialog that replaces another starts afresh: its own text, its own focus.
  return dialog?.visible ? <Dialog key={serial} dialog={dialog} /> : null
}

const LOOKS = {
  phone: {
    card: 'max-w-[340px] rounded-2xl p-5',
    title: 'text-center font-bold',
    content: 'text-center text-muted',
    row: 'gap-3',
    button: 'min-h-12 flex-1 rounded-3xl px-2 py-2',
    label: 'text-center font-semibold',
  },
  /** How dialogs look in a console: as its own ones do. */
  desk: {
    card: 'max-w-[420px] rounded-lg border border-line p-6',
    title: 'font-semibold',
    content: 'text-caption',
    row: 'justify-end gap-2',
    button:
      'h-8 rounded-md px-4 hover:opacity-85 web:focus-visible:outline-2 web:focus-visible:outline-offset-1 web:focus-visible:outline-brand',
    label: 'text-caption font-medium',
  },
}

function Dialog({ dialog }: { dialog: DialogState }) {
  const look = LOOKS[useIsDesk() ? 'desk' : 'phone']
  const { title, content } = dialog
  const buttons = buttonsOf(dialog)
  return (
    <Overlay
      layer="dialog"
      testID="dialog-host"
      label={title}
      onClose={dialog.onDismiss ?? dialog.onCancel ?? dialog.onConfirm}
      onEnter={mainOf(buttons)?.onPress}
    >
      <Entrance from="faded" style={{ flex: 1, backgroundColor: palette.scrim }}>
        <KeyboardAvoid>
          <View className="flex-1 items-center justify-center p-6">
            <View className={`max-h-full w-full gap-5 bg-surface ${look.card}`}>
              <View className="shrink gap-2">
                <Text role="heading" className={`text-lead ${look.title}`}>
                  {title}
                </Text>
                {content ? (
                  <ScrollView className="shrink grow-0">
                    <Text className={look.content}>{content}</Text>
                  </ScrollView>
                ) : null}
              </View>
              <Buttons actions={buttons} />
            </View>
          </View>
        </KeyboardAvoid>
      </Entrance>
    </Overlay>
  )
}

function buttonsOf(dialog: DialogState): DialogAction[] {
  const { type, actions, confirmText, cancelText, onConfirm, onCancel, onDismiss } = dialog
  if (type === 'actions' && actions?.length) return actions
  const confirm = { text: confirmText, onPress: onConfirm ?? onDismiss }
  const cancel = { text: cancelText, style: 'cancel', onPress: onCancel ?? onDismiss } as const
  return type === 'confirm' ? [cancel, confirm] : [confirm]
}

/** The button that Enter presses. Where there are two ways to go on, the user has to choose. */
function mainOf(buttons: DialogAction[]) {
  const ways = buttons.length > 1 ? buttons.filter(({ style }) => style !== 'cancel') : buttons
  return ways.length === 1 ? ways[0] : undefined
}

const BUTTON_LOOK = {
  destructive: { box: 'bg-danger', label: 'text-surface' },
  cancel: { box: 'bg-muted-soft', label: 'text-ink' },
  default: { box: 'bg-brand', label: 'text-surface' },
}

/** The buttons of a dialog, always in one row, also three and more. */
function Buttons({ actions }: { actions: DialogAction[] }) {
  const isDesk = useIsDesk()
  const look = LOOKS[isDesk ? 'desk' : 'phone']
  return (
    <View className={`flex-row ${look.row}`}>
      {actions.map(({ text, style = 'default', onPress }, index) => (
        <Press
          // Two buttons may have the same label.
          key={`${index} ${text}`}
          testID={`dialog-btn-${text}`}
          onPress={onPress}
          reach={isDesk ? 0 : undefined}
          className={`items-center justify-center ${look.button} ${BUTTON_LOOK[style].box}`}
        >
          <Text className={`${look.label} ${BUTTON_LOOK[style].label}`}>{text}</Text>
        </Press>
      ))}
    </View>
  )
}
