import AsyncStorage from '@react-native-async-storage/async-storage'
import * as SecureStore from 'expo-secure-store'
import { secureStore } from './secure-store'

const setItem = jest.mocked(SecureStore.setItemAsync)
const keys = () => (SecureStore as unknown as { keys(): string[] }).keys().sort()
/** Texts that need several pieces, with characters of one to four bytes. */
const long = (mark: string, size = 1500) => `${mark}${'a护é😀'.repeat(size)}`

test('a value of any length comes back whole, and nothing of it stays after a removal', async () => {
  for (const text of ['short', 'x'.repeat(2048), long('1'), long('2', 3000), long('3'), 'short']) {
    await secureStore.set('key', text)
    expect(await secureStore.get('key')).toBe(text)
  }
  expect(keys()).toEqual(['key'])
  await secureStore.set('key', long('4'))
  await secureStore.remove('key', 'never-set')
  expect(keys()).toEqual([])
  expect(await secureStore.get('key')).toBeNull()
})

test('a save that breaks off at any point leaves the old value or the new one', async () => {
  const write = setItem.getMockImplementation()!
  const before = long('before')
  const after = long('after')
  const seen = new Set<string | null>()
  for (let writes = 0; !seen.has(after); writes++) {
    await secureStore.set('key', before)
    let left = writes
    setItem.mockImplementation(async (...args) => {
      if (left-- === 0) throw new Error('the phone went off')
      return write(...args)
    })
    await secureStore.set('key', after).catch(() => {})
    setItem.mockImplementation(write)
    seen.add(await secureStore.get('key'))
  }
  expect(seen).toEqual(new Set([before, after]))
})

test('what only the local store has is read and moved', async () => {
  await AsyncStorage.setItem('key', 'old')
  expect(await secureStore.get('key')).toBe('old')
  expect(await AsyncStorage.getItem('key')).not.toContain('old')
  expect(await secureStore.get('key')).toBe('old')
})

test('what a deleted app has left in the key store is not read', async () => {
  await secureStore.set('key', 'login')
  await AsyncStorage.clear()
  expect(await secureStore.get('key')).toBeNull()
  await secureStore.set('other', 'new login')
  expect(await secureStore.get('key')).toBeNull()
})
