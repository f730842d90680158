// Checks the types of what phones run: with the variants of each system, and without a browser's
// globals. A `document`, or a file that has only a variant for browsers, fails here.
import { main, runNode, Stop } from './command'

/** Consoles run in browsers. */
const OF_CONSOLES = /^src\/(console|hospital|\w+\/console)\//

async function typeErrors(system: string) {
  const project = `scripts/phone-types/${system}.json`
  const { ok, output } = await runNode(['node_modules/typescript/bin/tsc', '-p', project])
  const errors = output.split('\n').filter((line) => /\berror TS\d+:/.test(line))
  if (!ok && errors.length === 0) throw new Stop(output)
  return errors.filter((line) => !OF_CONSOLES.test(line)).map((line) => `${system}: ${line}`)
}

main(async () => {
  const errors = (await Promise.all(['ios', 'android'].map(typeErrors))).flat()
  if (errors.length > 0) throw new Stop(errors.join('\n'))
})
