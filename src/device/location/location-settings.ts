import { openPermissionSettings } from '../permission-settings'
import { isRefusedForGood } from './platform-position'

/**
 * Leads to where the position is allowed, when the system no longer asks for it: whoever presses to
 * be found would see nothing happen.
 */
export async function openLocationSettings() {
  if (await isRefusedForGood().catch(() => false)) await openPermissionSettings('定位')
}
