import { leavingNote } from './leaving-note'

jest.mock('./road-screens', () => {
  throw new Error('The line has lost the script')
})

test('a caregiver can log out though the script that knows her recordings does not load', async () => {
  jest.spyOn(console, 'warn').mockImplementation()
  expect(await leavingNote('1')).toBe('')
})
