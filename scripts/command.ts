import { type ChildProcess, spawn } from 'node:child_process'

const running = new Set<ChildProcess>()

process.once('SIGINT', () => process.exit(130))
process.once('SIGTERM', () => process.exit(143))
process.on('exit', () => {
  for (const child of running) child.kill()
})

export interface CommandResult {
  ok: boolean
  output: string
}

/** Runs a program of an installed package (or any file of JavaScript) with Node. */
export function runNode(args: string[], env: Record<string, string> = {}): Promise<CommandResult> {
  const child = spawn(process.execPath, args, {
    env: { ...process.env, ...env },
    stdio: ['ignore', 'pipe', 'pipe'],
  })
  running.add(child)
  const chunks: Buffer[] = []
  child.stdout.on('data', (chunk) => chunks.push(chunk))
  child.stderr.on('data', (chunk) => chunks.push(chunk))
  return new Promise((resolve, reject) => {
    child.on('error', reject)
    child.on('close', (code) => {
      running.delete(child)
      resolve({
        ok: code === 0,
        output: Buffer.concat(chunks).toString().trim(),
      })
    })
  })
}

/** An expected failure: its message is all that the person at the terminal needs. */
export class Stop extends Error {}

export function main(run: () => Promise<void>) {
  run().catch((error) => {
    console.error(error instanceof Stop ? `\n${error.message}` : error)
    process.exit(1)
  })
}
