import { requireNativeModule } from 'expo'
import { hasServicesEnabledAsync } from 'expo-location'
import type { PlatformPosition } from './position'

/** Our own module, in `modules`: it also finds phones that lack Google's services. */
interface SystemPosition {
  addListener(event: 'onFix', listener: (fix: PlatformPosition) => void): { remove(): void }
}

/** A fix this good, in metres, is taken at once. */
const GOOD_ACCURACY = 50
/** How long satellites may take to better what the network says, in ms. */
const PATIENCE = 4000
/** How long the phone looks for itself when nothing answers, in ms. */
const LIMIT = 12_000

/** Where the phone says it is. Fails when its location service is off. */
export async function readFix(): Promise<PlatformPosition | null> {
  if (!(await hasServicesEnabledAsync())) throw new Error('The location service is off.')
  const system = requireNativeModule<SystemPosition>('SystemPosition')
  return new Promise((resolve) => {
    let best: PlatformPosition | null = null
    let isPatient = true
    const listener = system.addListener('onFix', (fix) => {
      if (!best || radius(fix) < radius(best)) best = fix
      if (!isPatient || radius(fix) <= GOOD_ACCURACY) end()
    })
    const patience = setTimeout(() => {
      isPatient = false
      if (best) end()
    }, PATIENCE)
    const limit = setTimeout(end, LIMIT)

    function end() {
      clearTimeout(patience)
      clearTimeout(limit)
      listener.remove()
      resolve(best)
    }
  })
}

const radius = ({ accuracy }: PlatformPosition) => accuracy ?? Number.POSITIVE_INFINITY
