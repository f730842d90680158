// Screens upload through this file: imported directly, the uploads would be part of every first load.
import { lazyPart } from '@/core/ui/lazy-part'
import type * as Uploads from './uploads'

const load = () => import('./uploads')

export const UploadButton = lazyPart(async () => (await load()).UploadButton)

export const uploadFile: typeof Uploads.uploadFile = async (...args) =>
  (await load()).uploadFile(...args)

export const uploadServiceRecording: typeof Uploads.uploadServiceRecording = async (...args) =>
  (await load()).uploadServiceRecording(...args)
