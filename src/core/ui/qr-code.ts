import { lazyPart } from './lazy-part'

/**
 * Draws a QR code. The library has a script of its own: shared by two others, every visitor would
 * load it.
 */
export const QrCode = lazyPart(async () => (await import('react-native-qrcode-svg')).default)
