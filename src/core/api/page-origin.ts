/** A phone app has no page whose origin it could ask: this one serves an emulator. */
export const PAGE_ORIGIN = 'http://localhost'
