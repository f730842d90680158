import {
  createContext,
  type ReactNode,
  use,
  useEffect,
  useEffectEvent,
  useId,
  useLayoutEffect,
  useState,
} from 'react'
import { StyleSheet, View } from 'react-native'
import { catchBackButton } from '../router/browser-history'
import { CarriedContext } from './carried-context'
import { type OverlayProps, topModal, withOverlay, withoutOverlay } from './overlay-layers'

type Entry = OverlayProps & { id: string }
type Host = { put: (entry: Entry) => void; remove: (id: string) => void }

const HostContext = createContext<Host | undefined>(undefined)

/**
 * Draws every sheet, dialog and toast above its children. The platform's own modals are no help:
 * iOS shows one at a time.
 */
export function OverlayHost({ children }: { children: ReactNode }) {
  const [entries, setEntries] = useState<Entry[]>([])
  const [host] = useState<Host>(() => ({
    put: (entry) => setEntries((old) => withOverlay(old, entry)),
    remove: (id) => setEntries((old) => withoutOverlay(old, id)),
  }))
  const top = topModal(entries)
  useBackKey(top)

  const draw = (entry: Entry) => (
    <View
      key={entry.id}
      testID={entry.testID}
      accessibilityLabel={entry.label}
      accessibilityViewIsModal={entry === top}
      onAccessibilityEscape={entry.onClose}
      pointerEvents="box-none"
      style={[StyleSheet.absoluteFill, entry.hidden && { display: 'none' }]}
    >
      {entry.children}
    </View>
  )
  return (
    <HostContext value={host}>
      <View style={{ flex: 1 }}>
        {/* Toasts stand apart: a modal silences everything beside it for screen readers. */}
        <View style={{ flex: 1 }}>
          <View
            style={{ flex: 1 }}
            importantForAccessibility={top ? 'no-hide-descendants' : 'auto'}
          >
            {children}
          </View>
          {entries.filter(({ layer }) => layer !== 'toast').map(draw)}
        </View>
        {entries.filter(({ layer }) => layer === 'toast').map(draw)}
      </View>
    </HostContext>
  )
}

/**
 * Puts its children into a layer of the host. React Native has no portals: the host draws them, and
 * the contexts of the place where the overlay is written go along (`CarriedContext`).
 */
export function Overlay(props: OverlayProps) {
  return (
    <CarriedContext root={HostContext}>
      {(carry) => <Placed {...props}>{carry(props.children)}</Placed>}
    </CarriedContext>
  )
}

function Placed(props: OverlayProps) {
  const host = use(HostContext)
  if (!host) throw new Error('An overlay needs an OverlayHost above it')
  const id = useId()
  // The overlay is handed over before paint, so that a text field in it never shows an older text.
  useLayoutEffect(() => host.put({ ...props, id }))
  useLayoutEffect(() => () => host.remove(id), [host, id])
  return null
}

function useBackKey(top: Entry | undefined) {
  const close = useEffectEvent(() => top?.onClose?.())
  const isOpen = top !== undefined
  useEffect(() => (isOpen ? catchBackButton(() => close()) : undefined), [isOpen])
}
