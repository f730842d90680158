import { ErrorView } from '@/core/ui/state-views'

test('screens are tested as the React Compiler leaves them', () => {
  expect(String(ErrorView)).toMatch(/compilerRuntime/)
})
