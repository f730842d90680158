export { faceChecks } from './face-checks'
export { idCardOcr } from './id-card-ocr'
