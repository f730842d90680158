import { mkdtempSync, rmSync } from 'node:fs'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { openSecrets } from './secrets'

test('a secret outlives a restart, shows only its end, and is never replaced by its mask', () => {
  const folder = mkdtempSync(join(tmpdir(), 'secrets-'))
  const locked = openSecrets(folder).lock('sk-0123456789')
  const { unlock, echo, revise } = openSecrets(folder)
  rmSync(folder, { recursive: true })

  expect(unlock(locked)).toBe('sk-0123456789')
  expect(() => openSecrets().unlock(locked)).toThrow()
  expect([echo(locked), echo(revise(undefined, 'abcd')), echo(undefined)]).toEqual([
    '****6789',
    '****',
    '',
  ])
  expect([revise(locked, '****6789'), revise(locked, undefined)]).toEqual([locked, locked])
  expect(revise(locked, '')).toBeUndefined()
  expect(() => revise(locked, '****6789x')).toThrow('完整的密钥')
})
