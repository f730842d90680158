export { uploadFile, uploadServiceRecording } from './cos-upload'
export { UploadButton } from './upload-button'
