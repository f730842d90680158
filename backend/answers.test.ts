import { createBackend } from './backend'
import { addSampleData } from './sample-data'
import { consoleRoutes } from './test-routes'

test('what a record gains stays in the store until an answer lists it', async () => {
  const backend = createBackend()
  addSampleData(backend.levers)
  for (const [record, name] of backend.everything()) Object.assign(record, { gained: `by ${name}` })
  const { as } = consoleRoutes(backend)
  const callers = [
    as({ role: 'family', phone: '13800000001' }),
    as({ role: 'caregiver', phone: '13800000101' }),
    as({ username: 'hq' }),
  ]
  const told = new Set<string>()
  for (const { method, path } of backend.routes()) {
    if (method !== 'GET') continue
    for (const ask of callers) {
      const answer = await ask('GET', path.replace(/:\w+/g, '1'))
      const [leak] = /by [a-z_]+/.exec(await answer.text()) ?? []
      if (leak) told.add(`${path}: gained ${leak}`)
    }
  }
  expect([...told]).toEqual([])
})
