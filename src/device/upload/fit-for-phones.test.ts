import { fitForPhones } from './fit-for-phones'

/** A browser that draws any picture, 4000 pixels wide, into a JPEG of 300 bytes. */
const canvas = {
  getContext: () => ({
    drawImage() {},
    getImageData: () => ({ data: new Uint8ClampedArray(4).fill(255) }),
  }),
  toBlob: (done: (blob: Blob) => void, type: string) => done(new Blob(['.'.repeat(300)], { type })),
}

beforeEach(() => {
  jest.spyOn(URL, 'createObjectURL').mockReturnValue('blob:smaller')
  const Image = class {
    naturalWidth = 4000
    naturalHeight = 3000
    async decode() {}
  }
  Object.assign(globalThis, { Image, document: { createElement: () => ({ ...canvas }) } })
})

afterEach(() => {
  for (const name of ['Image', 'document']) Reflect.deleteProperty(globalThis, name)
})

test.each([
  ["a camera's photo", 'a.jpeg', 'image/jpeg', 18_000_000, 'a.jpg'],
  ['a drawing without transparency', 'a.png', 'image/png', 9000, 'a.jpg'],
  ['one that is small already', 'a.png', 'image/png', 200, 'a.png'],
  ['one that may move', 'a.webp', 'image/webp', 9000, 'a.webp'],
])('what is uploaded of %s', async (_, fileName, mimeType, fileSize, expected) => {
  const fitted = await fitForPhones({ uri: 'blob:a', fileName, mimeType, fileSize })
  expect(fitted.fileName).toBe(expected)
})
