const RATE = 8000
export const TONE_SECONDS = 0.18
/** A scale that sounds calm in any order. */
const NOTES = [392, 440, 523.25, 587.33, 659.25]

/** A WAV file of soft tones, one after another. */
export function tones(count: number): Buffer {
  const perTone = RATE * TONE_SECONDS
  const samples = Buffer.alloc(Math.round(count * perTone))
  for (let at = 0; at < samples.length; at++) {
    const note = NOTES[(Math.floor(at / perTone) * 2) % NOTES.length]!
    const swell = Math.sin((Math.PI * (at % perTone)) / perTone)
    samples[at] = 128 + Math.round(50 * swell * Math.sin((2 * Math.PI * note * at) / RATE))
  }
  return Buffer.concat([header(samples.length), samples])
}

/** The head of a WAV file with one channel of 8 bits. */
function header(length: number): Buffer {
  const bytes = Buffer.alloc(44)
  bytes.write('RIFF', 0)
  bytes.writeUInt32LE(36 + length, 4)
  bytes.write('WAVEfmt ', 8)
  bytes.writeUInt32LE(16, 16)
  bytes.writeUInt16LE(1, 20)
  bytes.writeUInt16LE(1, 22)
  bytes.writeUInt32LE(RATE, 24)
  bytes.writeUInt32LE(RATE, 28)
  bytes.writeUInt16LE(1, 32)
  bytes.writeUInt16LE(8, 34)
  bytes.write('data', 36)
  bytes.writeUInt32LE(length, 40)
  return bytes
}
