export { getSignedUrl, uploadFile, uploadServiceRecording } from './cos-upload'
export { uploadLocal } from './relay-upload'
export { UploadButton } from './upload-button'
