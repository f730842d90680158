import { type DocumentPickerResult, getDocumentAsync } from 'expo-document-picker'
import { pickDocument } from './pick-file'

jest.mock('expo-document-picker', () => ({ getDocumentAsync: jest.fn() }))

test('a second press while the picker is open picks nothing, and the next one works', async () => {
  let close = (_: DocumentPickerResult) => {}
  jest
    .mocked(getDocumentAsync)
    .mockImplementation(() => new Promise((resolve) => (close = resolve)))
  const voice = { uri: 'file:///voice.m4a', name: 'voice.m4a', lastModified: 0 }

  for (const _ of ['once', 'again']) {
    const picked = pickDocument('audio/*')
    expect(await pickDocument('audio/*')).toBeNull()
    close({ canceled: false, assets: [voice] })
    expect(await picked).toMatchObject({ uri: voice.uri, name: voice.name })
  }
  expect(getDocumentAsync).toHaveBeenCalledTimes(2)
})
