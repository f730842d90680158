// Screens upload through this file: imported directly, the uploads would be part of every first load.
import { loadScript } from '@/core/shell/load-script'
import { lazyPart } from '@/core/ui/lazy-part'
import type * as Uploads from './uploads'

const load = () => loadScript(() => import('./uploads'))

export const UploadButton = lazyPart(async () => (await import('./uploads')).UploadButton)

export const uploadFile: typeof Uploads.uploadFile = async (...args) =>
  (await load()).uploadFile(...args)

export const uploadServiceRecording: typeof Uploads.uploadServiceRecording = async (...args) =>
  (await load()).uploadServiceRecording(...args)

export const uploadLocal: typeof Uploads.uploadLocal = async (...args) =>
  (await load()).uploadLocal(...args)

export const getSignedUrl: typeof Uploads.getSignedUrl = async (...args) =>
  (await load()).getSignedUrl(...args)
