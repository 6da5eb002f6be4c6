import { spawn, type ChildProcess } from 'node:child_process'
import { randomInt } from 'node:crypto'
import { once } from 'node:events'
import { mkdtemp, rm } from 'node:fs/promises'
import { createServer } from 'node:net'
import { tmpdir } from 'node:os'
import { join } from 'node:path'

/** Chooses from the range below the system's ephemeral ports, which other processes may get at any time. */
export async function findFreePort(): Promise<number> {
  const port = randomInt(20_000, 32_000)
  const server = createServer()
  const isFree = await new Promise<boolean>((resolve) => {
    server.once('error', () => resolve(false)).listen(port, '127.0.0.1', () => resolve(true))
  })
  if (!isFree) return findFreePort()
  server.close()
  await once(server, 'close')
  return port
}

/** A module that shifts a process's date. */
function shiftClock(days: number): string {
  const code = `
    const Now = Date
    const ahead = ${days * 86_400_000}
    globalThis.Date = class extends Now {
      constructor(...parts) { parts.length ? super(...parts) : super(Now.now() + ahead) }
      static now() { return Now.now() + ahead }
    }`
  return `data:text/javascript,${encodeURIComponent(code)}`
}

export interface OwnService {
  origin: string
  env: NodeJS.ProcessEnv
  /** Stops the service; `restart` starts it again. */
  end: () => Promise<void>
  restart: (signal: NodeJS.Signals, daysAhead?: number) => Promise<void>
  stop: () => Promise<void>
}

/** A second copy of the service with ports and data of its own, for tests that end it. */
export async function startService(): Promise<OwnService> {
  const folder = await mkdtemp(join(tmpdir(), 'palvano-'))
  const env = { ...process.env, PORT: '', IDENTITY_PORT: '', DATA_DIR: folder, CONTROL: '1' }

  async function start(daysAhead = 0): Promise<ChildProcess> {
    const imports = ['--import', 'tsx', ...(daysAhead ? ['--import', shiftClock(daysAhead)] : [])]
    const child = spawn(process.execPath, [...imports, 'service/main.ts'], {
      env,
      stdio: ['ignore', 'pipe', 'inherit'],
    })
    const ready = once(child.stdout, 'data').then(() => true) // it prints its address when ready
    const ended = once(child, 'exit').then(() => false)
    if (!(await Promise.race([ready, ended]))) throw new Error('The service did not start')
    return child
  }

  async function end(child: ChildProcess, signal: NodeJS.Signals): Promise<void> {
    if (child.exitCode !== null || child.signalCode !== null) return
    const exit = once(child, 'exit')
    child.kill(signal)
    await exit
  }

  /** Tries again if another process takes the port between the search and the start. */
  async function startOnFreePorts(attempts = 5): Promise<ChildProcess> {
    env.PORT = String(await findFreePort())
    env.IDENTITY_PORT = String(await findFreePort())
    return start().catch((error: unknown) => {
      if (attempts > 1) return startOnFreePorts(attempts - 1)
      throw error
    })
  }

  let running = await startOnFreePorts()
  return {
    // Not "localhost", whose lookup takes seconds with a slow name server.
    origin: `http://127.0.0.1:${env.PORT}`,
    env,
    end: () => end(running, 'SIGTERM'),
    async restart(signal, daysAhead) {
      await end(running, signal)
      running = await start(daysAhead)
    },
    async stop() {
      await end(running, 'SIGTERM')
      await rm(folder, { recursive: true })
    },
  }
}
